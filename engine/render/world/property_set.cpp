#include "engine/render/world/property_set.h"

#include <map>
#include <string>

namespace engine {

PropertyId PropertyIdOf(std::string_view name) {
    static auto& ids = *new std::map<std::string, PropertyId, std::less<>>;
    const auto found = ids.find(name);
    if (found != ids.end()) return found->second;
    return ids.emplace(name, static_cast<PropertyId>(ids.size())).first->second;
}

}  // namespace engine
