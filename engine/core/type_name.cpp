#include "engine/core/type_name.h"

#include <cstdlib>
#include <cxxabi.h>
#include <memory>

namespace engine {

std::string TypeName(const std::type_info& type) {
    int status = 0;
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(type.name(), nullptr, nullptr, &status), std::free);
    return status == 0 ? name.get() : type.name();
}

std::string ShortTypeName(const std::type_info& type) {
    std::string name = TypeName(type);
    // Only the namespaces of the type itself, not those inside its template arguments.
    const size_t colons = name.substr(0, name.find('<')).rfind("::");
    return colons == std::string::npos ? name : name.substr(colons + 2);
}

}  // namespace engine
