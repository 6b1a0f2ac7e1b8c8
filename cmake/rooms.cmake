# One library per second-level folder.
#
#   room(FOLDER ROOMS other rooms whose headers it may include LIBRARIES outside libraries
#        TESTED_WITH rooms that only its tests may include [WHOLE] [BY_FOLDER] [LIGHT] [PRECOMPILED headers of its own])
#
# A header is included by its path from the top: "platform/base/event.h". Each room offers an include folder of its own
# that shows nothing but itself, so that an include which the list of rooms does not allow finds no file.
# WHOLE: its classes register themselves at start-up, so programs link all of it, used or not.
#
# Files are compiled eight at a time, as one: what is private to a file needs a name that is unique in its room.
# BY_FOLDER: only files of one folder are compiled together, so that a new file leaves the other folders as they are.
# LIGHT: much code and little work, so it is optimised little, and in a checked build not at all. Its tests run in several processes.

set(ROOMS "" CACHE INTERNAL "")
set(CMAKE_UNITY_BUILD ON)
set(CMAKE_UNITY_BUILD_BATCH_SIZE 8)

# The headers that nearly every file needs are compiled once, by a target that holds nothing else.
function(precompiled name)
  file(CONFIGURE OUTPUT ${name}.cpp CONTENT "")
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/${name}.cpp)
  target_link_libraries(${name} PRIVATE fmt::fmt)
  target_precompile_headers(${name} PRIVATE ${ARGN})
endfunction()

set(standard_headers <algorithm> <array> <coroutine> <cstdint> <filesystem> <functional> <map> <memory> <mutex> <optional>
  <span> <string> <string_view> <unordered_map> <utility> <vector> <fmt/format.h>)
precompiled(room_headers ${standard_headers})
set(standard_test_headers ${standard_headers} <gmock/gmock.h> <gtest/gtest.h>)
precompiled(test_headers ${standard_test_headers})
target_link_libraries(test_headers PRIVATE GTest::gmock)
target_compile_options(test_headers PRIVATE ${TEST_OPTIONS})

function(batch_by_folder target)
  set_property(TARGET ${target} PROPERTY UNITY_BUILD_MODE GROUP)
  foreach(source ${ARGN})
    file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${source})
    get_filename_component(folder ${folder} DIRECTORY)
    string(REPLACE "/" "_" folder ${folder})
    list(LENGTH files_of_${folder} count)
    list(APPEND files_of_${folder} ${source})
    math(EXPR batch "${count} / ${CMAKE_UNITY_BUILD_BATCH_SIZE}")
    set_property(SOURCE ${source} PROPERTY UNITY_GROUP ${folder}_${batch})
  endforeach()
endfunction()

function(room folder)
  cmake_parse_arguments(ROOM "WHOLE;BY_FOLDER;LIGHT" "" "ROOMS;LIBRARIES;TESTED_WITH;PRECOMPILED" ${ARGN})
  string(REPLACE "/" "_" name ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)

  get_filename_component(parent ${folder} DIRECTORY)
  set(view ${CMAKE_BINARY_DIR}/include/${name})
  file(MAKE_DIRECTORY ${view}/${parent} ${CMAKE_SOURCE_DIR}/${folder})
  file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${view}/${folder} SYMBOLIC)

  list(TRANSFORM ROOM_ROOMS REPLACE "/" "_")
  list(TRANSFORM ROOM_TESTED_WITH REPLACE "/" "_")
  set_property(GLOBAL PROPERTY TESTED_WITH_${name} ${ROOM_TESTED_WITH})
  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${view})
    target_link_libraries(${name} PUBLIC ${ROOM_ROOMS} ${ROOM_LIBRARIES})
    if(ROOM_PRECOMPILED)
      target_precompile_headers(${name} PRIVATE ${standard_headers} ${ROOM_PRECOMPILED})
      set_property(GLOBAL PROPERTY PRECOMPILED_${name} ${ROOM_PRECOMPILED})
    else()
      target_precompile_headers(${name} REUSE_FROM room_headers)
    endif()
    if(ROOM_LIGHT)
      target_compile_options(${name} PRIVATE -O1 ${TEST_OPTIONS})
      if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU" AND NOT CHECKED)  # at this level it takes empty optionals for unset values
        target_compile_options(${name} PRIVATE -Wno-maybe-uninitialized)
      endif()
      set_property(GLOBAL PROPERTY TEST_PROCESSES_${name} 16)
    endif()
    if(ROOM_BY_FOLDER)
      batch_by_folder(${name} ${sources})
    endif()
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${view})
    target_link_libraries(${name} INTERFACE ${ROOM_ROOMS} ${ROOM_LIBRARIES})
  endif()

  set(ROOMS ${ROOMS} ${name} CACHE INTERNAL "")
  if(ROOM_WHOLE AND sources)
    set_property(GLOBAL APPEND PROPERTY WHOLE_ROOMS ${name})
  endif()
endfunction()

function(link_rooms target)
  get_property(whole GLOBAL PROPERTY WHOLE_ROOMS)
  foreach(room ${whole})
    set_property(TARGET ${target} PROPERTY LINK_LIBRARY_OVERRIDE_${room} WHOLE_ARCHIVE)
  endforeach()
  list(TRANSFORM ARGN REPLACE "/" "_" OUTPUT_VARIABLE libraries)
  target_link_libraries(${target} PRIVATE ${libraries})
  target_compile_definitions(${target} PRIVATE DATA_FOLDER="${CMAKE_SOURCE_DIR}/data")
endfunction()

# program(NAME ROOMS...): app/NAME.cpp
function(program name)
  add_executable(${name} app/${name}.cpp)
  link_rooms(${name} ${ARGN})
  target_precompile_headers(${name} REUSE_FROM room_headers)
endfunction()

# benchmark(NAME ROOMS...): benchmarks/NAME.cpp becomes the program bench_NAME; not built unless asked for.
function(benchmark name)
  add_executable(bench_${name} EXCLUDE_FROM_ALL benchmarks/${name}.cpp)
  target_include_directories(bench_${name} PRIVATE tests)
  link_rooms(bench_${name} ${ARGN} benchmark::benchmark_main)
endfunction()

function(add_room_tests room folder)
  get_property(processes GLOBAL PROPERTY TEST_PROCESSES_${room})
  if(NOT processes)
    set(processes 1)
  endif()
  foreach(process RANGE 1 ${processes})
    set(name ${folder})
    if(processes GREATER 1)
      string(APPEND name ":${process}")
    endif()
    add_test(NAME ${name} COMMAND ${CMAKE_SOURCE_DIR}/cmake/run_test $<TARGET_FILE:test_${room}> ${process} ${processes})
    set_tests_properties(${name} PROPERTIES TIMEOUT 1200)
  endforeach()
endfunction()

# tests/FOLDER/ holds the tests of the room FOLDER, one program each. The headers of tests/support/ are there for all.
function(tests)
  # Whoever is tested with the console may start the whole game, whose body is compiled once.
  add_library(started_game STATIC tests/support/started_game.cpp)
  target_include_directories(started_game PUBLIC tests)
  target_link_libraries(started_game PUBLIC game_console GTest::gtest)
  target_compile_definitions(started_game PRIVATE DATA_FOLDER="${CMAKE_SOURCE_DIR}/data")
  target_compile_options(started_game PRIVATE ${TEST_OPTIONS})

  foreach(room ${ROOMS})
    string(REPLACE "_" "/" folder ${room})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
    if(sources)
      add_executable(test_${room} ${sources})
      target_include_directories(test_${room} PRIVATE tests)
      get_property(others GLOBAL PROPERTY TESTED_WITH_${room})
      if("game_console" IN_LIST others OR room STREQUAL "game_console")
        list(APPEND others started_game)
      endif()
      link_rooms(test_${room} ${room} ${others} GTest::gtest_main GTest::gmock)
      if(room MATCHES "^(game_|client$)")  # they may have a second player in a process of his own
        add_dependencies(test_${room} console)
        target_compile_definitions(test_${room} PRIVATE CONSOLE_PROGRAM="${CMAKE_BINARY_DIR}/console")
      endif()
      get_property(headers GLOBAL PROPERTY PRECOMPILED_${room})
      if(headers)
        target_precompile_headers(test_${room} PRIVATE ${standard_test_headers} ${headers})
      else()
        target_precompile_headers(test_${room} REUSE_FROM test_headers)
      endif()
      target_compile_options(test_${room} PRIVATE ${TEST_OPTIONS})
      get_target_property(mode ${room} UNITY_BUILD_MODE)
      if(mode STREQUAL "GROUP")
        batch_by_folder(test_${room} ${sources})
      endif()
      add_room_tests(${room} ${folder})
    endif()
  endforeach()
endfunction()
