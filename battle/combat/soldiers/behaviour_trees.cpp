#include "battle/combat/soldiers/behaviour_trees.h"

#include <algorithm>

#include "battle/combat/soldiers/soldier_behaviours.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

BehaviourTrees::BehaviourTrees(const PBehaveManagerVO& table) {
    for (int32_t place = 0; place < static_cast<int32_t>(table.nodes.Count()); ++place) {
        const PBehaveNodeVO* row = RowAt(table.nodes, place);
        Node& node = nodes_.emplace_back();
        if (!row) continue;
        node.command = BehaviorNode{row->command};
        node.memory = row->mem_composite_id;
        node.children = row->children;
        node.param = FieldOf(RowAt(table.param, place), &PBehaveDataVO::param);
        if (const PBehaveOperationVO* operation = RowAt(table.operation, place)) {
            for (const PBehaveOperationData& data : operation->datas) {
                node.operations.push_back(data);
            }
        }
        if (const PBehaveEffectData* effect = RowAt(table.effect, place)) node.effect = *effect;
        if (place < static_cast<int32_t>(table.call_dialog_id.size())) {
            node.dialog = table.call_dialog_id[static_cast<size_t>(place)];
        }
    }
    for (int32_t place = 0; place < static_cast<int32_t>(table.trees.Count()); ++place) {
        const PBehaveTreeVO* row = RowAt(table.trees, place);
        Tree& tree = trees_.emplace_back();
        if (!row) continue;
        tree = {row->node, std::max(row->mem_composite_count, 0), std::max(row->key_count, 0)};
        mem_composite_max_ = std::max(mem_composite_max_, tree.mem_composite_count);
        blackboard_bucket_max_size_ = std::max(blackboard_bucket_max_size_, tree.key_count);
        std::vector<int32_t> way;
        if (!Check(tree, tree.node, way)) tree.node = -1;
    }
}

bool BehaviourTrees::Check(const Tree& tree, int32_t place, std::vector<int32_t>& way) {
    const bool leads_back = std::find(way.begin(), way.end(), place) != way.end();
    if (leads_back || place < 0 || place >= static_cast<int32_t>(nodes_.size())) return false;
    Node& node = nodes_[static_cast<size_t>(place)];
    const auto is_key = [&](int32_t key) { return key >= 0 && key < tree.key_count; };
    bool is_sound = !HasMemory(node.command) || (node.memory >= 0 && node.memory < tree.mem_composite_count);
    is_sound = is_sound && node.param.size() >= LeastParameters(node.command);
    for (const PBehaveOperationData& data : node.operations) {
        is_sound = is_sound && is_key(data.key_id) && (data.value_type != key_operand || is_key(data.value));
    }
    way.push_back(place);
    for (const int32_t child : node.children) is_sound = Check(tree, child, way) && is_sound;
    way.pop_back();
    if (!is_sound) {
        engine::LogError("behaviour node ", place, " is broken: ", NameOf(node.command));
        node.is_sound = false;
    }
    return true;
}

const BehaviourTrees::Tree* BehaviourTrees::GetBehaveTreeVO(int32_t index) const {
    if (index >= 0 && index < static_cast<int32_t>(trees_.size())) return &trees_[static_cast<size_t>(index)];
    engine::LogError("GetBehaveTreeVO indexOf error:", index);
    return nullptr;
}

}  // namespace game
