#include "config/constants/trigger_node.h"

namespace game {

std::string_view NameOf(NodeID node) {
    static constexpr std::string_view names[] = {
#define N(name) #name,
        TRIGGER_NODES(N)
#undef N
    };
    const auto number = static_cast<uint32_t>(node);
    return number < std::size(names) ? names[number] : std::string_view();
}

}  // namespace game
