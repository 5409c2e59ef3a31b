# How a room becomes a library, a test program and a benchmark program.
#
#   room(FOLDER [WHOLE] [EXCEPT folders..] [LIBS targets..])
#
# All .cpp files below FOLDER/ form one object library, named like the folder's last part. A static library would drop
# the classes that are only asked for by name. Files ending in _test.cpp form the program NAME_test, those ending in
# _bench.cpp the program NAME_bench.
# program(NAME sources..) makes a program out of its sources and all rooms defined so far.

add_library(murro_options INTERFACE)
target_include_directories(murro_options INTERFACE ${CMAKE_SOURCE_DIR})
target_compile_options(murro_options INTERFACE -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers
                       -Werror=return-type -Werror=uninitialized
                       -Werror=suggest-override -Werror=overloaded-virtual)
find_program(MOLD mold)
if(MOLD)
  target_link_options(murro_options INTERFACE -fuse-ld=mold)
endif()
find_program(CCACHE ccache)
if(CCACHE AND NOT MURRO_PCH)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CCACHE})
endif()

set(ROOMS "")
set(ROOM_OBJECTS "")
set(ROOM_LIBS murro_options)

function(program name)
  add_executable(${name} ${ARGN} ${ROOM_OBJECTS})
  target_link_libraries(${name} PRIVATE ${ROOM_LIBS})
  set_target_properties(${name} PROPERTIES ENABLE_EXPORTS ON)  # error reports name functions
endfunction()

macro(room folder)
  get_filename_component(name ${folder} NAME)
  cmake_parse_arguments(R "WHOLE" "" "EXCEPT;LIBS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${folder}/*.cpp)
  foreach(except ${R_EXCEPT})
    list(FILTER sources EXCLUDE REGEX "/${except}/")
  endforeach()
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$")
  list(APPEND ROOM_LIBS ${R_LIBS})
  if(sources)
    add_library(${name} OBJECT ${sources})
    target_link_libraries(${name} PRIVATE ${ROOM_LIBS})
    list(APPEND ROOM_OBJECTS $<TARGET_OBJECTS:${name}>)
    if(MURRO_PCH)
      target_precompile_headers(${name} PRIVATE <string> <vector> <string_view> <functional> <memory> <map> <unordered_map> <algorithm>)
    endif()
  endif()
  set(OBJECTS_OF_${name} ${ROOM_OBJECTS})
  set(IS_WHOLE_${name} ${R_WHOLE})
  if("${folder}" MATCHES "^game/" AND CMAKE_CXX_FLAGS MATCHES "fsanitize")
    set(IS_WHOLE_${name} TRUE)               # the sanitizers ask for the home of every class, the hubs' too
  endif()
  set(TESTS_OF_${name} ${tests})
  set(BENCHES_OF_${name} ${benches})
  list(APPEND ROOMS ${name})
endmacro()

# The test and benchmark programs, one a room, of this room and those below it. Floors that still include something above
# them (tools/known/includes.txt), or whose tests start a session, are WHOLE: linked with the whole game.
function(room_tests)
  foreach(name ${ROOMS})
    set(tests ${TESTS_OF_${name}})
    set(benches ${BENCHES_OF_${name}})
    set(ROOM_OBJECTS ${OBJECTS_OF_${name}})
    if(IS_WHOLE_${name})
      set(ROOM_OBJECTS ${OBJECTS_OF_session})
    endif()
    if(tests)
      program(${name}_test ${tests})
      target_link_libraries(${name}_test PRIVATE GTest::gtest_main)
      add_test(NAME ${name}_test COMMAND ${name}_test --gtest_brief=1 --gtest_output=json:${CMAKE_BINARY_DIR}/counts/${name}.json
               WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${name}_test PROPERTIES TIMEOUT 1200)
    endif()
    if(benches AND benchmark_FOUND)
      program(${name}_bench EXCLUDE_FROM_ALL ${benches})
      target_link_libraries(${name}_bench PRIVATE benchmark::benchmark_main)
    endif()
  endforeach()
endfunction()

enable_testing()
