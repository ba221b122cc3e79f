#pragma once

#include <span>
#include <type_traits>

#include "battle/triggers/trigger_pipeline_instance.h"
#include "config/constants/trigger_node.h"
#include "config/managers/lookup.h"

namespace game {

// What happens when a pipeline comes to a node. Answers the next one, or null at the end of the branch.
using TriggerStep = const TriggerOutPoint* (*)(TriggerPipelineInstanceV2& run, const TriggerOutPoint& at);

struct TriggerStepRow {
    NodeID node;
    TriggerStep step;
};

// Most steps are actions: a record of the table, a function that reads its inputs in the order that all
// clients share, and a row in one of these lists.
//
//     void CleanBuff(TriggerPipelineInstanceV2& run, const ActionTypeCleanBuffAction& node) { ... }
//     {NodeID::CleanBuffNode, Act<&TriggerConfigV2VO::at_clean_buff_action, CleanBuff>},
//
// One that leaves an id behind also takes the TriggerOutPoint, and one that may end the branch answers
// whether it goes on.
std::span<const TriggerStepRow> CombatActions();
std::span<const TriggerStepRow> BoardActions();

// What an action changes. A preview for a screen runs only those that change nothing but its own memory.
enum class Changes { Battle, Memory };

template <auto Nodes, auto Do, Changes changes = Changes::Battle>
const TriggerOutPoint* Act(TriggerPipelineInstanceV2& run, const TriggerOutPoint& at) {
    const auto* node = Required(run.Nodes().*Nodes, at.node_index);
    if (!node) return nullptr;
    const bool is_preview = run.start.kind == PipelineStart::Kind::Preview;
    if (is_preview && changes == Changes::Battle) return node->out_point.Get();

    using Node = decltype(*node);
    using Run = TriggerPipelineInstanceV2&;
    if constexpr (std::is_invocable_r_v<bool, decltype(Do), Run, Node, const TriggerOutPoint&>) {
        if (!Do(run, *node, at)) return nullptr;
    } else if constexpr (std::is_invocable_v<decltype(Do), Run, Node, const TriggerOutPoint&>) {
        Do(run, *node, at);
    } else {
        Do(run, *node);
    }
    return node->out_point.Get();
}

}  // namespace game
