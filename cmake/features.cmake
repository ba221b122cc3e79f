# house_features(TARGET TYPE HEADER NAMESPACE FUNCTION FOLDERS... [NAMED ending])
#
# Writes the function that lists what all files named *_feature.cpp below the folders, or with another ending, hand
# in: for each there is one constant of that type, named after the file.
function(house_features target type header namespace function)
    cmake_parse_arguments(ARG "" "NAMED" "" ${ARGN})
    if(NOT ARG_NAMED)
        set(ARG_NAMED _feature.cpp)
    endif()
    set(files "")
    foreach(folder ${ARG_UNPARSED_ARGUMENTS})
        file(GLOB_RECURSE found CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}
             ${CMAKE_SOURCE_DIR}/${folder}/*${ARG_NAMED})
        list(APPEND files ${found})
    endforeach()
    set(names "")
    foreach(file ${files})
        get_filename_component(name ${file} NAME)
        string(REGEX REPLACE "${ARG_NAMED}$" "" name ${name})
        list(APPEND names ${name})
    endforeach()
    list(SORT names)
    set(declarations "")
    set(addresses "")
    foreach(name ${names})
        string(APPEND declarations "extern const ${type} ${name};\n")
        string(APPEND addresses "    &${namespace}::${name},\n")
    endforeach()
    set(made ${CMAKE_BINARY_DIR}/features/${namespace}.cpp)
    file(CONFIGURE OUTPUT ${made} @ONLY CONTENT "// Made from the names of all *${ARG_NAMED}.
#include \"${header}\"

namespace game {

namespace ${namespace} {
${declarations}}  // namespace ${namespace}

std::span<const ${type}* const> ${function}() {
    static constexpr const ${type}* all[] = {
${addresses}        nullptr,
    };
    return std::span(all).first(std::size(all) - 1);
}

}  // namespace game
")
    target_sources(${target} PRIVATE ${made})
endfunction()
