# The pictures, fonts and sounds of the game are made while it is built: nothing binary lies in the repository.

pkg_check_modules(VORBISENC REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
file(GLOB_RECURSE art_sources CONFIGURE_DEPENDS desk/art/*.cpp)
add_executable(murro_art ${art_sources} desk/server/MineMaps.cpp desk/server/MineFloor.cpp $<TARGET_OBJECTS:base> $<TARGET_OBJECTS:engine>)
target_link_libraries(murro_art PRIVATE murro_options PkgConfig::DRAWING PkgConfig::VORBISENC PkgConfig::VIDEO PkgConfig::RE2 PkgConfig::UTF8PROC
                      PkgConfig::CRYPTO PkgConfig::EPOXY PkgConfig::SDL2 PkgConfig::SDL2_IMAGE PkgConfig::PUGIXML Threads::Threads)

file(GLOB_RECURSE written_files CONFIGURE_DEPENDS desk/shipped/* desk/cdn/*)
set(art_stamp ${CMAKE_BINARY_DIR}/art.stamp)
add_custom_command(OUTPUT ${art_stamp}
  # fontconfig keeps its memory, which is no leak of ours
  COMMAND ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:murro_art> ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/shipped ${CMAKE_BINARY_DIR}/cdn
  COMMAND ${CMAKE_COMMAND} -E touch ${art_stamp}
  DEPENDS murro_art desk/art/icons.txt game/backend/storage/ShippedFiles.inc ${written_files}
  COMMENT "Drawing the game's pictures, fonts and sounds")
add_custom_target(art ALL DEPENDS ${art_stamp})
add_dependencies(murro art)

# Each play-through is a test of its own.
file(GLOB playthroughs CONFIGURE_DEPENDS desk/playthroughs/*.txt)
foreach(script ${playthroughs})
  get_filename_component(name ${script} NAME_WE)
  add_test(NAME playthrough_${name} COMMAND murro --headless ${script} --pictures ${CMAKE_BINARY_DIR}/pictures/${name})
  set_tests_properties(playthrough_${name} PROPERTIES TIMEOUT 600 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endforeach()
