# drevan_precompile(target first): lets the target use the precompiled header of the target `first`, which has the most
# common headers. If <target>_headers lists other headers, the target gets a precompiled header of its own from them.
set(common_headers <algorithm> <array> <chrono> <cmath> <functional> <map> <memory> <optional> <set> <span> <string>
    <unordered_map> <variant> <vector> <fmt/core.h>)
set(drevan_engine_headers ${common_headers})
set(test_engine_headers ${common_headers} <gtest/gtest.h>)
function(drevan_precompile target first)
    if(${target}_headers)
        target_precompile_headers(${target} PRIVATE ${${target}_headers})
    else()
        target_precompile_headers(${target} REUSE_FROM ${first})
    endif()
    if(CMAKE_CXX_COMPILER_ID STREQUAL GNU) # in precompiled headers, g++ 12 warns about its own library
        target_compile_options(${target} PRIVATE -Wno-array-bounds -Wno-stringop-overflow -Wno-stringop-overread)
    endif()
endfunction()

file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/folders/Folders.h CONTENT [[#pragma once

#define DREVAN_SOURCE_DIR "@PROJECT_SOURCE_DIR@"
#define DREVAN_BUILD_DIR "@PROJECT_BINARY_DIR@"
]] @ONLY)

# drevan_use_test_headers(target): lets the target include the headers that tests share, and Folders.h, which says
# where the content is.
function(drevan_use_test_headers target)
    target_include_directories(${target} PRIVATE ${PROJECT_SOURCE_DIR}/tests ${PROJECT_BINARY_DIR}/folders)
endfunction()

# drevan_test(name): makes ctest run the program test_<name>. If test_<name>_processes is set, that many processes share
# its tests.
function(drevan_test name)
    set(count 1)
    if(test_${name}_processes)
        set(count ${test_${name}_processes})
    endif()
    foreach(process RANGE 1 ${count})
        math(EXPR index "${process} - 1")
        set(environment GTEST_TOTAL_SHARDS=${count} GTEST_SHARD_INDEX=${index})
        if(DREVAN_SANITIZE)
            # Threads of the OpenGL driver that end during the leak check would crash it.
            list(APPEND environment LP_NUM_THREADS=0 MESA_SHADER_CACHE_DISABLE=true)
        endif()
        add_test(NAME ${name}_${process} COMMAND test_${name} --gtest_brief=1)
        set_tests_properties(${name}_${process} PROPERTIES
            ENVIRONMENT "${environment}" COST ${count}) # long tests begin first
    endforeach()
endfunction()

# drevan_layer(name links...): the library of src/<name>, the test program of tests/<name> and the
# benchmark program of benchmarks/<name>, each from all the sources in its folder.
function(drevan_layer name)
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${name}/*.cpp)
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${name}/*.cpp)
    list(FILTER tests EXCLUDE REGEX /checksum/) # they are a program of their own
    set(demo ${tests})
    list(FILTER demo INCLUDE REGEX "/Demo(Scripts|Match)\\.cpp$")
    list(REMOVE_ITEM tests ${demo} "")
    file(GLOB_RECURSE benchmarks CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/benchmarks/${name}/*.cpp)

    set(links)
    foreach(link ${ARGN})
        if(link MATCHES "::")
            list(APPEND links ${link})
        else()
            list(APPEND links drevan_${link})
        endif()
    endforeach()

    # In a unity build, a `using enum` at file level would affect other sources, so a file with one is compiled alone.
    foreach(source ${sources})
        file(STRINGS ${source} found REGEX "^using enum")
        if(found)
            set_source_files_properties(${source} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
        endif()
    endforeach()

    add_library(drevan_${name} STATIC ${sources})
    target_link_libraries(drevan_${name} PUBLIC ${links})
    target_include_directories(drevan_${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
    target_compile_options(drevan_${name} PRIVATE $<$<BOOL:${CMAKE_UNITY_BUILD}>:-Wno-subobject-linkage>)
    drevan_precompile(drevan_${name} drevan_engine)

    # The demonstration data (DemoScripts) and match (DemoMatch) are libraries of their own, for the tests, benchmarks
    # and tools of this layer and those above it.
    if(demo)
        add_library(demo_${name} STATIC ${demo})
        target_link_libraries(demo_${name} PUBLIC drevan_${name} ${demos})
        drevan_use_test_headers(demo_${name})
        list(APPEND demos demo_${name})
        set(demos ${demos} PARENT_SCOPE)
    endif()

    if(tests)
        add_executable(test_${name} ${tests})
        target_link_libraries(test_${name} PRIVATE ${demos} drevan_${name} GTest::gtest_main PkgConfig::TLS)
        drevan_use_test_headers(test_${name})
        target_compile_options(test_${name} PRIVATE -O0 # compiles faster, and runs fast enough
            $<$<BOOL:${CMAKE_UNITY_BUILD}>:-Wno-subobject-linkage>)
        drevan_precompile(test_${name} test_engine)
        add_dependencies(tests test_${name})
        drevan_test(${name})
    endif()

    if(benchmarks AND NOT DREVAN_SANITIZE)
        add_executable(bench_${name} ${benchmarks})
        target_link_libraries(bench_${name} PRIVATE ${demos} drevan_${name} benchmark::benchmark_main)
        drevan_use_test_headers(bench_${name})
        drevan_precompile(bench_${name} drevan_engine)
    endif()
endfunction()
