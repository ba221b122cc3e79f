# house_library(NAME FOLDER [USES targets...] [WITHOUT targets...] [LINKS libraries...])
#
# One library from all sources below FOLDER (or several: "app;ui"), less the main.cpp of a program, and the records
# of its schema files. USES names the project's own libraries below it, LINKS anything else. Tests live in
# tests/FOLDER and end up in the program test_NAME; benchmarks in benchmarks/FOLDER, each file a program. A folder
# inside that is a library itself comes first.
function(house_library name folders)
    cmake_parse_arguments(ARG "" "" "USES;WITHOUT;LINKS" ${ARGN})
    house_sources(sources "${folders}" "" "*.cpp")
    list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")
    set(records "")
    foreach(folder ${folders})
        house_records(made ${folder})
        list(APPEND records ${made})
    endforeach()
    list(APPEND sources ${records})
    if(NOT sources)
        add_library(${name} INTERFACE)
        target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR})
        target_link_libraries(${name} INTERFACE ${ARG_USES} ${ARG_LINKS})
    else()
        add_library(${name} STATIC ${sources})
        target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
        if(records)
            target_include_directories(${name} PUBLIC ${CMAKE_BINARY_DIR}/records)
        endif()
        target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_LINKS})
        list(GET folders 0 first)
        house_precompile(${name} ${first}/usual_headers.h)
        if(EXISTS ${CMAKE_SOURCE_DIR}/${first}/usual_headers.h)
            house_batches(${name})  # others have little in common
        endif()
    endif()
    set_property(GLOBAL APPEND PROPERTY HOUSE_LIBRARIES ${name})
    set_property(GLOBAL PROPERTY HOUSE_FOLDERS_${name} ${folders})
endfunction()

# The files of a library in its own folders, or in those of its tests (prefix "tests/"): those of libraries inside
# are not its own.
function(house_sources result folders prefix pattern)
    get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
    set(all "")
    foreach(folder ${folders})
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${prefix}${folder}/${pattern})
        foreach(library ${libraries})
            get_property(inner_folders GLOBAL PROPERTY HOUSE_FOLDERS_${library})
            foreach(inner ${inner_folders})
                string(FIND "${inner}" "${folder}/" position)
                if(position EQUAL 0)
                    list(FILTER sources EXCLUDE REGEX "^${CMAKE_SOURCE_DIR}/${prefix}${inner}/")
                endif()
            endforeach()
        endforeach()
        list(APPEND all ${sources})
    endforeach()
    set(${result} ${all} PARENT_SCOPE)
endfunction()

# Has the sources of all records made from the schema files of a folder.
function(house_records result folder)
    file(GLOB schemas CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.schema)
    if(NOT schemas)
        set(${result} "" PARENT_SCOPE)
        return()
    endif()
    set(made ${CMAKE_BINARY_DIR}/records/${folder}/catalogue.cpp)
    set(names "")
    foreach(schema ${schemas})
        get_filename_component(name ${schema} NAME_WE)
        list(APPEND names ${name})
        list(APPEND made ${CMAKE_BINARY_DIR}/records/${folder}/${name}.h
                         ${CMAKE_BINARY_DIR}/records/${folder}/${name}.cpp)
        if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/message_ids.h)
            list(APPEND made ${CMAKE_BINARY_DIR}/records/${folder}/${name}_records.h)
        endif()
    endforeach()
    set(generator ${CMAKE_SOURCE_DIR}/cmake/generate_records.py)
    add_custom_command(OUTPUT ${made}
                       COMMAND python3 ${generator} ${CMAKE_SOURCE_DIR} ${CMAKE_BINARY_DIR}/records
                               ${folder} ${names}
                       DEPENDS ${schemas} ${generator} COMMENT "Records of ${folder}")
    set(${result} ${made} PARENT_SCOPE)
endfunction()

# All targets share one precompiled header of the standard library.
add_library(standard_headers STATIC ${CMAKE_SOURCE_DIR}/cmake/standard_headers.cpp)
target_include_directories(standard_headers PRIVATE ${CMAKE_SOURCE_DIR})
target_precompile_headers(standard_headers PRIVATE <cmake/standard_headers.h>)
target_compile_options(standard_headers PRIVATE ${SPEED})

# A library whose sources include much the same has a list of its own. Those without one are optimised for tests, too.
function(house_precompile target)
    if(ARGC GREATER 1 AND EXISTS ${CMAKE_SOURCE_DIR}/${ARGV1})
        target_precompile_headers(${target} PRIVATE <cmake/standard_headers.h> <${ARGV1}>)
    else()
        target_precompile_headers(${target} REUSE_FROM standard_headers)
        target_compile_options(${target} PRIVATE ${SPEED})  # as the header is
    endif()
endfunction()

# The compiler reads the sources of a folder at once, up to so many of them: what they all include costs once. With more
# of them the first build is faster, and each later one slower. Short ones have batches of their own and long ones stand
# alone, since a change of one compiles its neighbours, too.
set(BATCH 5 CACHE STRING "How many sources are compiled as one")
set(SHORT 1000)
set(LONG 7000)  # bytes

function(house_batches target)
    get_target_property(sources ${target} SOURCES)
    list(FILTER sources INCLUDE REGEX "\\.cpp$")
    set(groups "")
    foreach(source ${sources})
        set(size 0)
        if(EXISTS ${source})  # others are made later
            file(SIZE ${source} size)
        endif()
        if(size GREATER LONG)
            continue()
        endif()
        get_filename_component(folder ${source} DIRECTORY)
        string(REPLACE ${CMAKE_SOURCE_DIR}/ "" folder ${folder})
        string(MAKE_C_IDENTIFIER ${folder} group)
        if(size LESS SHORT)
            string(APPEND group _short)
        endif()
        list(APPEND groups ${group})
        list(APPEND in_${group} ${source})
    endforeach()
    list(REMOVE_DUPLICATES groups)
    foreach(group ${groups})
        list(LENGTH in_${group} count)
        math(EXPR batches "(${count} + ${BATCH} - 1) / ${BATCH}")
        set(place 0)
        foreach(source ${in_${group}})
            math(EXPR batch "${place} * ${batches} / ${count}")
            set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${group}_${batch})
            math(EXPR place "${place} + 1")
        endforeach()
    endforeach()
    set_target_properties(${target} PROPERTIES UNITY_BUILD ON UNITY_BUILD_MODE GROUP)
endfunction()

# One test program for each library that has tests. The name of a test suite tells when CI runs it again:
# "...Threads" under the thread sanitizer, "...Untrusted" first under the address sanitizer.
function(house_tests)
    find_package(GTest REQUIRED)
    include(GoogleTest)
    # What tests of all folders share: servers to talk to, temporary folders.
    file(GLOB support CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/support/*.cpp)
    # Counting memory takes a third of the time of small messages: only for whoever asks for the counts.
    set(allocations ${CMAKE_SOURCE_DIR}/tests/support/allocations.cpp)
    # Nobody calls it, so a library would leave it out.
    set(own_settings ${CMAKE_SOURCE_DIR}/tests/support/own_settings.cpp)
    list(REMOVE_ITEM support ${allocations} ${own_settings})
    add_library(test_allocations STATIC ${allocations})
    target_include_directories(test_allocations PUBLIC ${CMAKE_SOURCE_DIR})
    house_precompile(test_allocations)
    add_library(test_support STATIC ${support})
    target_include_directories(test_support PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(test_support PUBLIC far_end)
    house_precompile(test_support)
    add_library(test_settings OBJECT ${own_settings})
    target_link_libraries(test_settings PRIVATE test_support)
    house_precompile(test_settings)
    # Theirs has the testing library, too.
    add_library(test_headers STATIC ${CMAKE_SOURCE_DIR}/cmake/standard_headers.cpp)
    target_link_libraries(test_headers PRIVATE GTest::gmock GTest::gtest)
    target_include_directories(test_headers PRIVATE ${CMAKE_SOURCE_DIR})
    target_precompile_headers(test_headers PRIVATE <cmake/standard_headers.h> <gmock/gmock.h> <gtest/gtest.h>)
    # At first ctest starts tests in this order. Those at the top of the house take longest, and so don't come last.
    get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
    list(REVERSE libraries)
    foreach(library ${libraries})
        get_property(folders GLOBAL PROPERTY HOUSE_FOLDERS_${library})
        house_sources(sources "${folders}" tests/ "*.cpp")
        if(sources)
            add_executable(test_${library} ${sources})
            target_link_libraries(test_${library} PRIVATE ${library} test_settings test_support test_allocations
                                  GTest::gmock GTest::gtest_main)
            target_precompile_headers(test_${library} REUSE_FROM test_headers)
            house_batches(test_${library})
            # With sanitizers, on a busy machine, a program takes seconds to list its tests.
            set(usual DISCOVERY_TIMEOUT 120 PROPERTIES TIMEOUT 1200)
            gtest_discover_tests(test_${library} TEST_FILTER "*Threads.*" ${usual} LABELS threads)
            gtest_discover_tests(test_${library} TEST_FILTER "*Untrusted.*" ${usual} LABELS untrusted)
            gtest_discover_tests(test_${library} TEST_FILTER "-*Threads.*:*Untrusted.*" ${usual})
        endif()
    endforeach()
    add_test(NAME House.IncludesFollowTheTable
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_includes.py)
    add_test(NAME House.EventsStandInOneHeader
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_events.py)
    add_test(NAME House.NeighboursDontOverloadEachOther
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_local_names.py ${CMAKE_BINARY_DIR})
    add_test(NAME House.PagesSpeakOfWhatIsThere
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_pages.py)
    add_test(NAME House.ClangFormatDecidesTheLayout
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_layout.py)
    add_test(NAME House.SchemaMistakesAreNamed
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_schema_mistakes.py)
    add_test(NAME House.StartsEndWell
             COMMAND python3 ${CMAKE_SOURCE_DIR}/tests/house/check_starts.py $<TARGET_FILE:client>)
    set_tests_properties(House.StartsEndWell PROPERTIES COST 100)  # waits a lot, beside the others
endfunction()

# Each file below benchmarks/ is a program that measures something of ours beside its peer. A .proto file of the
# same name is compiled for it. Those of the LIBRARIES, behind it, link the first argument, too.
function(house_benchmarks more)
    foreach(package benchmark Protobuf TBB)
        find_package(${package} QUIET)
        if(NOT ${package}_FOUND)
            return()  # ./bench installs them
        endif()
    endforeach()
    add_library(bench_pairs STATIC EXCLUDE_FROM_ALL ${CMAKE_SOURCE_DIR}/benchmarks/pairs.cpp)
    target_include_directories(bench_pairs PUBLIC ${CMAKE_SOURCE_DIR})
    target_link_libraries(bench_pairs PUBLIC benchmark::benchmark TBB::tbb)
    add_custom_target(benchmarks)
    get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
    foreach(library ${libraries})
        get_property(folders GLOBAL PROPERTY HOUSE_FOLDERS_${library})
        house_sources(sources "${folders}" benchmarks/ "*_bench.cpp")
        foreach(source ${sources})
            get_filename_component(name ${source} NAME_WE)
            add_executable(${name} EXCLUDE_FROM_ALL ${source})
            target_link_libraries(${name} PRIVATE ${library} test_support bench_pairs)
            if(library IN_LIST ARGN)
                target_link_libraries(${name} PRIVATE ${more} test_allocations)
            endif()
            set_target_properties(${name} PROPERTIES RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/benchmarks)
            house_precompile(${name})
            string(REPLACE .cpp .proto schema ${source})
            if(EXISTS ${schema})
                house_protobuf(${name} ${schema})
            endif()
            add_dependencies(benchmarks ${name})
        endforeach()
    endforeach()
endfunction()

function(house_protobuf target schema)
    protobuf_generate(TARGET ${target} LANGUAGE cpp PROTOS ${schema} OUT_VAR generated
                      IMPORT_DIRS ${CMAKE_SOURCE_DIR} PROTOC_OUT_DIR ${CMAKE_BINARY_DIR}/protobuf)
    set_source_files_properties(${generated} PROPERTIES COMPILE_OPTIONS -w SKIP_PRECOMPILE_HEADERS ON)
    target_include_directories(${target} SYSTEM PRIVATE ${CMAKE_BINARY_DIR}/protobuf)
    target_link_libraries(${target} PRIVATE protobuf::libprotobuf-lite)
endfunction()
