# Flags of every target, the compiler cache and the faster linker when they are there.

add_compile_options(-pthread)

# Warnings are for developers, and stop their build; each new compiler finds others, which must not stop a player's.
if(CHECKED)
  add_compile_options(-Wall -Wextra -Werror)
  if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    # g++ 12 sees overlaps that are none when a short text is assigned, and takes every file of a unity build for a header
    # whose private types others could meet.
    add_compile_options(-Wno-restrict -Wno-stringop-overflow -Wno-subobject-linkage)
    if(CMAKE_CXX_COMPILER_VERSION VERSION_GREATER_EQUAL 13)
      # It does not see that a value shares what it holds with the one that it was read from.
      add_compile_options(-Wno-dangling-reference)
    endif()
  endif()
  add_compile_options(-O1 -g1 -fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
  add_link_options(-fsanitize=address,undefined)
  # The rooms are checked in full; for the tests' own code that would only double the build.
  set(TEST_OPTIONS -O0 -fno-sanitize=undefined)
else()
  add_compile_options(-w)
endif()

find_program(CCACHE ccache)
if(CCACHE)
  add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/cached)
endif()

find_program(MOLD mold)
if(MOLD)
  # Version 1.10 sometimes lets the part that is read-only after the start begin on a page that does not exist: one
  # program in some hundreds would not start.
  add_link_options(-fuse-ld=mold -Wl,-z,norelro)
endif()
