# house_library(NAME FOLDER [USES targets...] [LINKS libraries...])
#
# One library from all sources below FOLDER, except those of a deeper house_library's folder.
# USES names the project's own libraries below it, LINKS anything else.
# Tests live in tests/FOLDER and end up in the program test_NAME.
function(house_library name folder)
    cmake_parse_arguments(ARG "" "" "USES;LINKS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
    if(NOT sources)
        add_library(${name} INTERFACE)
        target_include_directories(${name} INTERFACE ${CMAKE_SOURCE_DIR})
        target_link_libraries(${name} INTERFACE ${ARG_USES} ${ARG_LINKS})
    else()
        add_library(${name} STATIC ${sources})
        target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR})
        target_link_libraries(${name} PUBLIC ${ARG_USES} ${ARG_LINKS})
        house_precompile(${name})
    endif()
    set_property(GLOBAL APPEND PROPERTY HOUSE_LIBRARIES ${name})
    set_property(GLOBAL PROPERTY HOUSE_FOLDER_${name} ${folder})
endfunction()

# All targets share one precompiled header of the standard library.
function(house_precompile target)
    target_precompile_headers(${target} PRIVATE ${CMAKE_SOURCE_DIR}/cmake/standard_headers.h)
endfunction()

# One test program for each library that has tests. The name of a test suite tells when CI runs it again:
# "...Threads" under the thread sanitizer, "...Untrusted" first under the address sanitizer.
function(house_tests)
    find_package(GTest REQUIRED)
    include(GoogleTest)
    get_property(libraries GLOBAL PROPERTY HOUSE_LIBRARIES)
    foreach(library ${libraries})
        get_property(folder GLOBAL PROPERTY HOUSE_FOLDER_${library})
        file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/tests/${folder}/*.cpp)
        if(sources)
            add_executable(test_${library} ${sources})
            target_link_libraries(test_${library} PRIVATE ${library} GTest::gmock GTest::gtest_main)
            house_precompile(test_${library})
            gtest_discover_tests(test_${library} TEST_FILTER "*Threads.*" PROPERTIES LABELS threads TIMEOUT 300)
            gtest_discover_tests(test_${library} TEST_FILTER "*Untrusted.*" PROPERTIES LABELS untrusted TIMEOUT 300)
            gtest_discover_tests(test_${library} TEST_FILTER "-*Threads.*:*Untrusted.*" PROPERTIES TIMEOUT 300)
        endif()
    endforeach()
endfunction()
