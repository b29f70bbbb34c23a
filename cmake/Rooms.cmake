# Warnings are errors in our own code; generated code and libraries keep theirs to themselves.
set(OWN_WARNINGS -Wall -Wextra -Wpedantic $<$<CXX_COMPILER_ID:GNU>:-Werror> -Wno-missing-field-initializers)
if(SANITIZE)
  list(APPEND OWN_WARNINGS -Wno-maybe-uninitialized)  # GCC sees ghosts in sanitized code
endif()

# room(<name> FOLDERS <folder>... LINKS <library>...): one library from all sources in these folders (not below them),
# linked with exactly what they may include. A program's main.cpp is no part of it.
function(room name)
  cmake_parse_arguments(ROOM "" "" "FOLDERS;LINKS" ${ARGN})
  set(sources)
  foreach(folder ${ROOM_FOLDERS})
    file(GLOB found CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.cpp)
    list(APPEND sources ${found})
  endforeach()
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
    target_compile_options(${name} PRIVATE ${OWN_WARNINGS})
    target_link_libraries(${name} PUBLIC ${ROOM_LINKS})
  else()
    add_library(${name} INTERFACE)
    target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR}/src)
    target_link_libraries(${name} INTERFACE ${ROOM_LINKS})
  endif()
endfunction()

# room_tests(<folder>... LINKS <library>...): the tests in tests/<folder>, as one program and one test.
function(room_tests folder)
  cmake_parse_arguments(TESTS "" "" "LINKS" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${folder}/*.cpp)
  if(NOT sources)
    return()
  endif()
  string(REPLACE "/" "_" name ${folder})
  add_executable(${name}_test ${sources} ${CMAKE_SOURCE_DIR}/tests/support/NoUserData.cpp
                              ${CMAKE_SOURCE_DIR}/tests/support/StopAtFailure.cpp)
  if(SANITIZE)
    target_sources(${name}_test PRIVATE ${CMAKE_SOURCE_DIR}/tests/support/StayLoaded.cpp)
  endif()
  target_compile_options(${name}_test PRIVATE ${OWN_WARNINGS})
  target_link_libraries(${name}_test PRIVATE ${TESTS_LINKS} GTest::gmock GTest::gtest GTest::gtest_main)
  target_include_directories(${name}_test PRIVATE ${CMAKE_SOURCE_DIR})
  add_test(NAME ${name} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
  # Programs run side by side, each with a screen and a sound card of its own that nobody sees or hears.
  set_tests_properties(${name} PROPERTIES TIMEOUT 900 ENVIRONMENT
    "SDL_VIDEODRIVER=offscreen;SDL_AUDIODRIVER=dummy;LP_NUM_THREADS=1;UBSAN_OPTIONS=print_stacktrace=1")
endfunction()
