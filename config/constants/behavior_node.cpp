#include "config/constants/behavior_node.h"

namespace game {

namespace {

struct Row {
    BehaviorNode node;
    std::string_view name;
};
constexpr Row rows[] = {
#define N(name, code) {BehaviorNode::name, #name},
    BEHAVIOR_NODES(N)
#undef N
};

}  // namespace

std::string_view NameOf(BehaviorNode node) {
    for (const Row& row : rows) {
        if (row.node == node) return row.name;
    }
    return {};
}

std::optional<BehaviorNode> FindBehaviorNode(std::string_view name) {
    for (const Row& row : rows) {
        if (row.name == name) return row.node;
    }
    return std::nullopt;
}

}  // namespace game
