# One library per second-level folder.
#
#   room(FOLDER ROOMS other rooms whose headers it may include LIBRARIES outside libraries
#        TESTED_WITH rooms that only its tests may include [WHOLE])
#
# A header is included by its path from the top: "platform/base/event.h". Each room offers an include folder of its own
# that shows nothing but itself, so that an include which the list of rooms does not allow finds no file.
# WHOLE: its classes register themselves at start-up, so programs link all of it, used or not.

set(ROOMS "" CACHE INTERNAL "")

function(room folder)
  cmake_parse_arguments(ROOM "WHOLE" "" "ROOMS;LIBRARIES;TESTED_WITH" ${ARGN})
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
    target_precompile_headers(${name} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/standard.h)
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
  target_link_libraries(${target} PRIVATE ${ARGN})
  target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/standard.h)
  target_compile_definitions(${target} PRIVATE DATA_FOLDER="${CMAKE_SOURCE_DIR}/data")
endfunction()

# app/NAME.cpp is the program NAME; it may use every room.
function(programs)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/app/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    add_executable(${name} ${source})
    link_rooms(${name} ${ROOMS})
  endforeach()
endfunction()

# tests/FOLDER/ holds the tests of the room FOLDER, one program each. tests/support/ is there for all.
function(tests)
  file(GLOB support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
  foreach(room ${ROOMS})
    string(REPLACE "_" "/" folder ${room})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
    if(sources)
      add_executable(test_${room} ${sources} ${support})
      target_include_directories(test_${room} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
      get_property(others GLOBAL PROPERTY TESTED_WITH_${room})
      link_rooms(test_${room} ${room} ${others} GTest::gtest_main GTest::gmock)
      if(CHECKED)  # the rooms are checked in full; for the tests' own code that would only double the build
        target_compile_options(test_${room} PRIVATE -O0 -fno-sanitize=undefined)
      endif()
      add_test(NAME ${folder} COMMAND ${CMAKE_SOURCE_DIR}/cmake/run_test $<TARGET_FILE:test_${room}>)
      set_tests_properties(${folder} PROPERTIES TIMEOUT 1200)
    endif()
  endforeach()
endfunction()

# benchmarks/NAME.cpp becomes the program bench_NAME; not built unless asked for.
function(benchmarks)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/benchmarks/*.cpp)
  foreach(source ${sources})
    get_filename_component(name ${source} NAME_WE)
    add_executable(bench_${name} EXCLUDE_FROM_ALL ${source})
    target_include_directories(bench_${name} PRIVATE ${CMAKE_SOURCE_DIR}/tests)
    link_rooms(bench_${name} ${ROOMS} benchmark::benchmark_main)
  endforeach()
endfunction()
