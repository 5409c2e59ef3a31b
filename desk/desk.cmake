# The pictures, fonts and sounds of the game are made while it is built: nothing binary lies in the repository.

pkg_check_modules(VORBISENC REQUIRED IMPORTED_TARGET vorbisenc vorbis ogg)
file(GLOB_RECURSE art_sources CONFIGURE_DEPENDS desk/art/*.cpp)
add_executable(murro_art ${art_sources} desk/server/MineMaps.cpp desk/server/MineFloor.cpp desk/server/Tables.cpp $<TARGET_OBJECTS:base> $<TARGET_OBJECTS:engine>)
target_link_libraries(murro_art PRIVATE murro_options PkgConfig::DRAWING PkgConfig::VORBISENC PkgConfig::VIDEO PkgConfig::RE2 PkgConfig::UTF8PROC
                      PkgConfig::CRYPTO PkgConfig::EPOXY PkgConfig::SDL2 PkgConfig::SDL2_IMAGE PkgConfig::PUGIXML Threads::Threads)

# fontconfig keeps its memory, which is no leak of ours
set(murro_art ${CMAKE_COMMAND} -E env ASAN_OPTIONS=detect_leaks=0 $<TARGET_FILE:murro_art>)

# Drawing takes a while and depends on the drawings alone, neither on the engine below them nor on what is written
# by hand: a changed table, text or prototype is only put beside them, which takes moments.
file(GLOB_RECURSE drawings CONFIGURE_DEPENDS desk/art/*.cpp desk/art/*.h)
list(FILTER drawings EXCLUDE REGEX "/desk/art/gather/")
add_custom_command(OUTPUT drawn.stamp
  COMMAND ${murro_art} draw ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/drawn
  COMMAND ${CMAKE_COMMAND} -E touch drawn.stamp
  DEPENDS ${drawings} desk/art/icons.txt
  VERBATIM COMMENT "Drawing the game's pictures, fonts and sounds")
file(GLOB_RECURSE written_files CONFIGURE_DEPENDS desk/shipped/* desk/cdn/*)
string(REPLACE ";" "\n" written_list "${written_files}")
file(CONFIGURE OUTPUT written.txt CONTENT "${written_list}\n")  # tells that a file was deleted
add_custom_command(OUTPUT art.stamp
  COMMAND ${murro_art} gather ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/drawn ${CMAKE_BINARY_DIR}
  COMMAND ${CMAKE_COMMAND} -E touch art.stamp
  DEPENDS murro_art drawn.stamp game/backend/storage/ShippedFiles.inc ${CMAKE_BINARY_DIR}/written.txt ${written_files}
  VERBATIM COMMENT "Gathering the game's files")
add_custom_target(art ALL DEPENDS art.stamp)
add_dependencies(murro art)
add_dependencies(desk_test art)

# Each play-through is a test of its own.
file(GLOB playthroughs CONFIGURE_DEPENDS desk/playthroughs/*.txt)
foreach(script ${playthroughs})
  get_filename_component(name ${script} NAME_WE)
  add_test(NAME playthrough_${name} COMMAND murro --headless ${script} --pictures ${CMAKE_BINARY_DIR}/pictures/${name})
  set_tests_properties(playthrough_${name} PROPERTIES TIMEOUT 1800 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
endforeach()

# A second start with the same player says so and ends.
file(MAKE_DIRECTORY ${CMAKE_BINARY_DIR}/taken)
add_test(NAME playthrough_started_twice
  COMMAND flock ${CMAKE_BINARY_DIR}/taken/device.lock $<TARGET_FILE:murro> --storage ${CMAKE_BINARY_DIR}/taken --headless none)
set_tests_properties(playthrough_started_twice PROPERTIES PASS_REGULAR_EXPRESSION "The game runs already")

# The same again, by somebody who plays on another's server.
add_test(NAME playthrough_services_elsewhere COMMAND tools/elsewhere $<TARGET_FILE:murro> --headless desk/playthroughs/services.txt --pictures ${CMAKE_BINARY_DIR}/pictures/services_elsewhere)
set_tests_properties(playthrough_services_elsewhere PROPERTIES TIMEOUT 1800 WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
