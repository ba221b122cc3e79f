# Compiler, linker and cache: the same for every target of the project.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)

set(SANITIZE "" CACHE STRING "Sanitizers to build with, as -fsanitize takes them")
set(DEBUG_INFO 1 CACHE STRING "Debug builds know: 1 functions and lines, 2 variables and types, too")

# Other compilers than the one that CI builds with warn of more, which nobody sees until he needs them: there it stays
# a warning.
set(WARNINGS -Wall -Wextra -Wnon-virtual-dtor -Woverloaded-virtual)
if(CMAKE_CXX_COMPILER_ID STREQUAL "Clang" AND CMAKE_CXX_COMPILER_VERSION VERSION_LESS 15)
    list(APPEND WARNINGS -Werror)
endif()
# Counters, ids and hashes rely on wrapping arithmetic.
add_compile_options(-fwrapv ${WARNINGS})
# C2S_Login{.name = name}: the other fields are meant to be default.
add_compile_options(-Wno-missing-field-initializers)
# Else the standard library reads headers of TBB wherever ./bench has installed them, and what was compiled elsewhere
# doesn't serve there.
add_compile_definitions(_GLIBCXX_USE_TBB_PAR_BACKEND=0)
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG")
if(CMAKE_BUILD_TYPE STREQUAL "Debug")
    add_compile_options(-g${DEBUG_INFO})
    add_compile_definitions(_GLIBCXX_ASSERTIONS)
endif()
# Tests fight and draw a lot: what does that is optimised, unless a debugger or a sanitizer is to look at it.
if(CMAKE_BUILD_TYPE STREQUAL "Debug" AND DEBUG_INFO EQUAL 1 AND NOT SANITIZE)
    set(SPEED -O2)
endif()
if(SANITIZE)
    add_compile_options(-fsanitize=${SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer -O1)
    add_link_options(-fsanitize=${SANITIZE})
    add_compile_options(-fno-sanitize=function)  # clang 14 can't with coroutines
    if(SANITIZE MATCHES address)
        add_compile_definitions(__SANITIZE_ADDRESS__)
    elseif(SANITIZE MATCHES thread)
        add_compile_definitions(__SANITIZE_THREAD__)
    endif()
endif()

find_program(MOLD mold)
if(MOLD)
    add_link_options(-fuse-ld=mold)
endif()

# Libraries that only name their object files: after a change nothing is copied before the program is linked.
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> qcST <TARGET> <LINK_FLAGS> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qST <TARGET> <LINK_FLAGS> <OBJECTS>")

# Programs know their sources by names that begin in the project's folder, wherever that lies.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/= -ffile-prefix-map=${CMAKE_BINARY_DIR}=.)

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/cmake/cached ${CMAKE_SOURCE_DIR} ${CCACHE})
endif()
