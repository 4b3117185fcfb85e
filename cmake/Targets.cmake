# walkmap_precompile(NAME HEADER USES target ...): reads <HEADER> once, for all targets that REUSE_FROM it.
function(walkmap_precompile name header)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  file(WRITE ${CMAKE_BINARY_DIR}/generated/empty.cpp "")
  add_library(${name} OBJECT ${CMAKE_BINARY_DIR}/generated/empty.cpp)
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE fmt::fmt spdlog::spdlog glm::glm Boost::headers ${arg_USES} walkmap_warnings)
  target_precompile_headers(${name} PRIVATE <${header}>)
endfunction()
walkmap_precompile(precompiled cmake/precompiled.h)
walkmap_precompile(precompiled_tests tests/support/precompiled.h USES GTest::gmock walkmap_light)

# walkmap_unite(FOLDER): decides which files of each target in a folder are compiled as one: two to four on average. This
# follows from their own names, so that for a new file, mostly one group alone is compiled again. It never brings other
# files together: who adds an equal name is the one who hears of it.
function(walkmap_unite folder)
  get_property(targets DIRECTORY ${folder} PROPERTY BUILDSYSTEM_TARGETS)
  foreach(target IN LISTS targets)
    get_target_property(sources ${target} SOURCES)
    list(LENGTH sources count)
    set(groups 1)
    while(count GREATER 4)  # more files split groups, and never join them
      math(EXPR groups "${groups} * 2")
      math(EXPR count "(${count} + 1) / 2")
    endwhile()
    foreach(source IN LISTS sources)
      get_filename_component(name ${source} NAME)
      string(MD5 hash ${name})
      string(SUBSTRING ${hash} 0 4 hash)
      math(EXPR group "0x${hash} % ${groups}")
      set_source_files_properties(${source} TARGET_DIRECTORY ${target} PROPERTIES UNITY_GROUP ${group})
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
  endforeach()
endfunction()

# walkmap_library(NAME USES target ...)
#   A static library of every source file in the calling folder. Includes are written from src/.
#   Tests lie in the same folder below tests/: every *_test.cpp there goes into one program. That of src/ui/dialogs is
#   called ui_dialogs_tests.
#   TEST_USES names what only the tests link.
function(walkmap_library name)
  cmake_parse_arguments(arg "" "" "USES;TEST_USES" ${ARGN})
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  if(sources)
    add_library(${name} STATIC ${sources})
    set(scope PUBLIC)
    target_link_libraries(${name} PRIVATE walkmap_warnings)
    target_precompile_headers(${name} REUSE_FROM precompiled)
  else()
    add_library(${name} INTERFACE)
    set(scope INTERFACE)
  endif()
  target_include_directories(${name} ${scope} ${CMAKE_SOURCE_DIR}/src)
  target_link_libraries(${name} ${scope} fmt::fmt spdlog::spdlog ${arg_USES})
  walkmap_tests(USES ${name} ${arg_TEST_USES})
endfunction()

# The test program of the calling folder, where tests/ has one for it. It runs in the root of the checkout;
# FIXTURES is the folder of its sources from there.
function(walkmap_tests)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${CMAKE_CURRENT_SOURCE_DIR})
  string(REGEX REPLACE "^src/" "" folder ${folder})
  string(REPLACE / _ name ${folder})
  set(folder tests/${folder})
  file(GLOB tests CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  if(tests)
    add_executable(${name}_tests ${tests})
    target_include_directories(${name}_tests PRIVATE ${CMAKE_SOURCE_DIR})
    target_compile_definitions(${name}_tests PRIVATE FIXTURES="${folder}")
    target_link_libraries(${name}_tests PRIVATE ${arg_USES} test_support walkmap_warnings walkmap_light)
    target_precompile_headers(${name}_tests REUSE_FROM precompiled_tests)
    set_target_properties(${name}_tests PROPERTIES UNITY_BUILD OFF)  # as one, they save little
    # Whole games take the longest. They begin first, so that the many short tests fill up the end.
    set(cost 1000)
    set(label ${name})
    if(NOT game_server IN_LIST arg_USES)
      # Most short tests take less time than the start of a process: they share one, but ./test FOLDER NAME finds each.
      add_test(NAME ${name}_tests COMMAND ${name}_tests WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
      set_tests_properties(${name}_tests PROPERTIES LABELS ${name})
      set(cost 0)
      set(label "one of ${name}")
    endif()
    gtest_discover_tests(${name}_tests DISCOVERY_MODE PRE_TEST WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}
                         PROPERTIES COST ${cost} LABELS ${label})
  endif()
endfunction()

# walkmap_bench(NAME USES target ...): the measurement bench/NAME.cpp. Among the tests it only shows that it works; its
# figures are for whoever calls it. Some take a minute, so all begin before the tests.
function(walkmap_bench name)
  cmake_parse_arguments(arg "" "" "USES" ${ARGN})
  add_executable(${name} ${CMAKE_SOURCE_DIR}/bench/${name}.cpp)
  target_include_directories(${name} PRIVATE ${CMAKE_SOURCE_DIR})
  target_link_libraries(${name} PRIVATE ${arg_USES} benchmark::benchmark walkmap_warnings)
  target_precompile_headers(${name} REUSE_FROM precompiled)
  if(NOT WALKMAP_SANITIZE)
    add_test(NAME ${name} COMMAND ${name} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
    set_tests_properties(${name} PROPERTIES ENVIRONMENT BENCHMARK_MIN_TIME=0.001 COST 2000 LABELS bench)
  endif()
endfunction()
