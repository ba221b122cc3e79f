#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "battle/combat/soldiers/behaviour_trees.h"
#include "battle/loop/time_utils.h"
#include "battle/units/unit_records.h"

namespace game {

class PVPSoldierSystem;

enum class BehaviourResult : int32_t { FAILURE = 0, SUCCEED = 1, RUNNING = 2 };

inline constexpr int32_t key_operand = 1;  // PBehaveOperationData::value_type

// What an enemy remembers from frame to frame: these, then the places where its trees have stopped, then
// their keys.
namespace SoldierMemory {
inline constexpr size_t blackboard_wait_id = 0;     // frame in which a wait ends; one for all of its trees
inline constexpr size_t blackboard_hurt_num = 1;    // hits taken
inline constexpr size_t blackboard_action_id = 2;   // the animation that it plays, plus 1
inline constexpr size_t blackboard_summon_num = 3;  // that a door has let out so far
inline constexpr size_t count = 4;
}  // namespace SoldierMemory

// One enemy follows its trees, once in each frame.
struct SoldierTurn {
    PVPSoldierSystem& soldiers;
    PVPSoliderData& data;
    const EnemyConfigComponent& config;
    HpComponentData& health;
    UnitTransform& transform;
    std::span<int32_t> memory;

    const BehaviourTrees::Tree* tree = nullptr;
    // Where the slots and the keys of the current tree begin.
    size_t composite_id_offset = 0;
    size_t bb_bucket_offset = 0;
    bool is_skill = false;  // a tree of its skills, which has none itself
    const BehaviourTrees::Node* node = nullptr;

    // Follows a node, and what is below it.
    BehaviourResult Update(int32_t node_index);
};

size_t LeastParameters(BehaviorNode node);
// Whether it goes on where it has stopped.
bool HasMemory(BehaviorNode node);

// What a node does that has no others below it: a condition, or an action.
struct BehaviourRow {
    BehaviorNode node;
    size_t least_parameters;
    BehaviourResult (*run)(SoldierTurn& turn, std::span<const int32_t> p);
};
using BehaviourRows = std::span<const BehaviourRow>;

// Short names for the files that have such rows.
namespace behaviour_rows {
using Node = BehaviorNode;
using Result = BehaviourResult;
using Turn = SoldierTurn;
using Parameters = std::span<const int32_t>;
inline int32_t Now() {
    return TimeUtils::GetCurrentTimeIndex();
}
}  // namespace behaviour_rows

}  // namespace game
