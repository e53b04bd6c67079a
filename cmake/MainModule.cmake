# Main modules: shared objects that the shell opens after testing their signature.

set(LANTERNWARD_MODULE_KEY ${CMAKE_BINARY_DIR}/module.key
    CACHE FILEPATH "Secret key that signs main modules; made by the first build")

# The headers and settings that a module and the platform must have in common.
function(lanternward_interface_number target headers)
    string(TOUPPER "${CMAKE_BUILD_TYPE}" type)
    set(settings "${CMAKE_CXX_COMPILER_ID} ${CMAKE_CXX_COMPILER_VERSION} ${CMAKE_SYSTEM_PROCESSOR}"
        "c++${CMAKE_CXX_STANDARD} ${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${type}} sanitize=${LANTERNWARD_SANITIZE}")
    set(output ${CMAKE_BINARY_DIR}/generated/platform/file/InterfaceNumber.h)
    file(GLOB_RECURSE files CONFIGURE_DEPENDS ${headers}/*.h)
    add_custom_command(OUTPUT ${output}.stamp BYPRODUCTS ${output}
        COMMAND ${CMAKE_COMMAND} -D HEADERS=${headers} "-DSETTINGS=${settings}" -D OUTPUT=${output}
            -P ${CMAKE_SOURCE_DIR}/cmake/InterfaceNumber.cmake
        COMMAND ${CMAKE_COMMAND} -E touch ${output}.stamp
        DEPENDS ${files} ${CMAKE_SOURCE_DIR}/cmake/InterfaceNumber.cmake
        VERBATIM)
    add_custom_target(interface-number DEPENDS ${output}.stamp)
    add_dependencies(${target} interface-number)
    target_include_directories(${target} PUBLIC ${CMAKE_BINARY_DIR}/generated)
endfunction()

# Writes the signed file of a module's target into the folder of the programs: lanternward_sign(Main.mod Main.mod)
function(lanternward_sign target file)
    add_dependencies(${target} module-signer)
    add_custom_command(TARGET ${target} POST_BUILD
        COMMAND module-signer sign ${LANTERNWARD_MODULE_KEY} $<TARGET_FILE:${target}>
            ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${file}
        VERBATIM)
endfunction()

# Gives a program "ModuleKey.h" with kModulePublicKey, the key whose modules it trusts.
function(lanternward_module_key target)
    set(output ${CMAKE_BINARY_DIR}/generated/ModuleKey.h)
    if(NOT TARGET module-key)
        add_custom_target(module-key
            COMMAND module-signer key ${LANTERNWARD_MODULE_KEY} ${output}
            BYPRODUCTS ${output}
            VERBATIM)
    endif()
    add_dependencies(${target} module-key)
    target_include_directories(${target} PRIVATE ${CMAKE_BINARY_DIR}/generated)
endfunction()
