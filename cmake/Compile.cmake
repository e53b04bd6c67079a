# Compiler settings shared by all targets.

find_program(CCACHE ccache)
if(CCACHE)
    # With these a fresh clone in another folder hits every file, precompiled headers included; so do build
    # folders beside the checkout.
    set(base ${CMAKE_SOURCE_DIR})
    cmake_path(IS_PREFIX base ${CMAKE_BINARY_DIR} isInside)
    if(NOT isInside)
        cmake_path(GET base PARENT_PATH base)
    endif()
    set(CMAKE_CXX_COMPILER_LAUNCHER
        ${CMAKE_COMMAND} -E env
        CCACHE_SLOPPINESS=pch_defines,time_macros,include_file_mtime,include_file_ctime
        CCACHE_NOHASHDIR=1
        CCACHE_COMMENTS=1 # A precompiled header knows its files by their bytes.
        CCACHE_BASEDIR=${base}
        ${CCACHE})
    add_compile_options($<$<CXX_COMPILER_ID:GNU>:-fpch-preprocess>)
endif()

add_compile_options(-Wall -Wextra -Werror)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
    add_compile_options(-Wno-error=restrict -Wno-maybe-uninitialized -Wno-error=array-bounds
        -Wno-error=stringop-overflow -Wno-error=dangling-pointer -Wno-missing-field-initializers)
    # The optimiser raises these for sound code, as inlining happens to fall; the tests' sanitizers find the true ones.
    if(CMAKE_BUILD_TYPE STREQUAL "Release")
        add_compile_options(-Wno-restrict -Wno-array-bounds -Wno-stringop-overflow -Wno-dangling-pointer
            -Wno-use-after-free)
    endif()
endif()
if(LANTERNWARD_SANITIZE)
    add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=all -fno-omit-frame-pointer)
    add_link_options(-fsanitize=address,undefined)
    # The sanitizers ask the program itself for their options.
    add_library(sanitizer-options OBJECT ${CMAKE_SOURCE_DIR}/cmake/SanitizerOptions.cpp)
    target_compile_options(sanitizer-options PRIVATE -fno-sanitize=all)
    set(isProgram $<STREQUAL:$<TARGET_PROPERTY:TYPE>,EXECUTABLE>)
    link_libraries($<${isProgram}:$<TARGET_OBJECTS:sanitizer-options>>)
endif()
include_directories(${CMAKE_SOURCE_DIR}/src)
