# walkmap_library(NAME USES target ...)
#   A static library of every source file in the calling folder. Includes are written from src/.
#   Tests lie in the same folder below tests/: every *_test.cpp there goes into one program, NAME_tests.
#   TEST_USES names what only the tests link.
function(walkmap_library name)
  cmake_parse_arguments(arg "" "" "USES;TEST_USES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
    target_link_libraries(${name} PRIVATE walkmap_warnings)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} ${scope} fmt::fmt spdlog::spdlog ${arg_USES})
  walkmap_tests(${name} USES ${name} ${arg_TEST_USES})
endfunction()

# The test program of the calling folder, where tests/ has one for it. It runs in the root of the checkout;
# FIXTURES is the folder of its sources from there.
function(walkmap_tests name)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "^src/" "" folder ${folder})
  set(folder tests/${folder})
  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  if(tests)
    add_executable(${name}_tests ${tests})
    target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(${name}_tests PRIVATE FIXTURES="${folder}")
    target_link_libraries(${name}_tests PRIVATE ${arg_USES} test_support walkmap_warnings)
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST
                         WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} PROPERTIES TIMEOUT 300)
  endif()
endfunction()

# walkmap_bench(NAME USES target ...): the measurement bench/NAME.cpp.
function(walkmap_bench name)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  add_executable(${name} ${CMAKE_SOURCE_DIR}/bench/${name}.cpp)
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${arg_USES} benchmark::benchmark walkmap_warnings)
endfunction()
