/*
 * Follows the behaviour trees of one enemy for one frame. SoldierTurn::Update goes down from a
 * node: it handles composites and the inverter itself and passes other nodes to the row that
 * FindRow has for them. Composites with memory keep the index of their unfinished child in the
 * turn's memory and go on there in the next frame. RunSkills runs the skill trees below the main
 * one, each with its own stretch of that memory, so the order and sizes of the trees must not
 * change between frames.
 */
#include "battle/combat/soldiers/soldier_behaviours.h"

#include <algorithm>
#include <array>
#include <optional>

#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/loop/time_utils.h"
#include "engine/core/log.h"

// How the trees of enemies are followed. What their leaves do stands in files by concern.
namespace game {

using Node = BehaviorNode;
using Result = BehaviourResult;

namespace behaviour_rows {
extern const BehaviourRows conditions, moves, deeds, shows;
}

namespace {

const BehaviourRow* FindRow(Node node) {
    constexpr size_t last_node = 99;
    // Filled on the first call, since the tables come from other files and need not be set up
    // before this one at program start. Every row must name a node below last_node, because the
    // fill does not check it. If two rows name the same node, the later one counts.
    static const std::array<const BehaviourRow*, last_node> rows = [] {
        std::array<const BehaviourRow*, last_node> by_node{};
        for (const BehaviourRows& some : {behaviour_rows::conditions, behaviour_rows::moves,
                                          behaviour_rows::deeds, behaviour_rows::shows}) {
            for (const BehaviourRow& row : some) by_node[static_cast<size_t>(row.node)] = &row;
        }
        return by_node;
    }();
    const auto place = static_cast<size_t>(node);
    return place < rows.size() ? rows[place] : nullptr;
}

// The composites that start again with their first child in every frame.
Result RunAll(SoldierTurn& turn, const std::vector<int32_t>& children, Result end) {
    // With SUCCEED as `end` this is a selector, with FAILURE a sequence. RUNNING does not stop
    // either of them: a sequence goes on to its next child and can still succeed.
    for (const int32_t child : children) {
        if (turn.Update(child) == end) return end;
    }
    // Also the answer without children: a selector fails, a sequence succeeds.
    return end == Result::SUCCEED ? Result::FAILURE : Result::SUCCEED;
}

// The others go on with the child that was not done.
Result RunFromStored(SoldierTurn& turn, const BehaviourTrees::Node& node, std::optional<Result> end,
                     Result otherwise) {
    int32_t& stored = turn.memory[turn.composite_id_offset + static_cast<size_t>(node.memory)];
    // If the second of three children was not done, 1 is stored, and the next frame starts with it
    // without asking the first again. A negative slot counts as the first child.
    for (auto at = static_cast<size_t>(std::max(stored, 0)); at < node.children.size(); ++at) {
        const Result result = turn.Update(node.children[at]);
        if (result == Result::RUNNING) {
            stored = static_cast<int32_t>(at);
            return result;
        }
        // An empty `end` equals no result, so the parallel composite runs through all of its
        // children unless one is not done.
        if (result == end) {
            stored = 0;
            return result;
        }
    }
    stored = 0;
    return otherwise;
}

// One tree for each skill, in their order. What they say does not matter, unless one is not done.
Result RunSkills(SoldierTurn& turn, const BehaviourTrees::Node& node) {
    // Ends the nesting: a skill tree that holds such a node itself fails here.
    if (turn.is_skill) return Result::FAILURE;
    const BehaviourTrees& trees = turn.soldiers.trees();
    const size_t slot = turn.composite_id_offset + static_cast<size_t>(node.memory);
    const int32_t first = turn.memory[slot];
    // A copy with its own tree and offsets, while memory, data and health remain those of the same
    // enemy.
    SoldierTurn skill = turn;
    skill.is_skill = true;
    skill.composite_id_offset += static_cast<size_t>(turn.tree->mem_composite_count);
    skill.bb_bucket_offset += static_cast<size_t>(turn.tree->key_count);
    const auto count =
        std::min(static_cast<int32_t>(turn.config.skill_id.size()), turn.soldiers.most_skills());
    // A leaf may mark the enemy for removal; the skills after it are then not run any more.
    for (int32_t i = 0; i < count && !turn.data.is_will_remove_dead; ++i) {
        const BehaviourTrees::Tree* tree =
            trees.GetBehaveTreeVO(turn.config.skill_id[static_cast<size_t>(i)]);
        if (!tree) continue;
        skill.tree = tree;
        // Skills before the stored one are not run, but their room is still counted below. With 2
        // slots for the main tree and 3 for the first skill, the second skill begins 5 slots after
        // the main tree, wherever the run resumes.
        if (i >= first && skill.Update(tree->node) == Result::RUNNING) {
            turn.memory[slot] = i;
            return Result::RUNNING;
        }
        skill.composite_id_offset += static_cast<size_t>(tree->mem_composite_count);
        skill.bb_bucket_offset += static_cast<size_t>(tree->key_count);
    }
    turn.memory[slot] = 0;
    return Result::SUCCEED;
}

}  // namespace

size_t LeastParameters(Node node) {
    const BehaviourRow* row = FindRow(node);
    return row ? row->least_parameters : 0;
}

bool HasMemory(Node node) {
    // These are the nodes for which Update uses node.memory; another one that stores its place has
    // to be added here as well.
    return node == Node::SUB_TREE_NODE || node == Node::COMPOSITE_MEM_PARALLEL ||
           node == Node::COMPOSITE_MEM_SELECTOR || node == Node::COMPOSITE_MEM_SEQUENCE;
}

Result SoldierTurn::Update(int32_t node_index) {
    if (node_index < 0) return Result::FAILURE;
    const BehaviourTrees::Node& now = soldiers.trees().GetBehaveNodeVO(node_index);
    if (!now.is_sound) return Result::FAILURE;
    switch (now.command) {
        case Node::NODE_ROOT:
            if (now.children.size() == 1) return Update(now.children[0]);
            engine::LogError("Behavior Tree Root Child Count !=1 !!!!");
            return Result::FAILURE;
        case Node::SUB_TREE_NODE:
            return RunSkills(*this, now);
        case Node::COMPOSITE_PARALLEL:
            // What the children say is dropped, even RUNNING, so this node succeeds in any case.
            for (const int32_t child : now.children) Update(child);
            return Result::SUCCEED;
        case Node::COMPOSITE_SELECTOR:
            return RunAll(*this, now.children, Result::SUCCEED);
        case Node::COMPOSITE_SEQUENCE:
            return RunAll(*this, now.children, Result::FAILURE);
        case Node::COMPOSITE_MEM_PARALLEL:
            return RunFromStored(*this, now, std::nullopt, Result::SUCCEED);
        case Node::COMPOSITE_MEM_SELECTOR:
            return RunFromStored(*this, now, Result::SUCCEED, Result::FAILURE);
        case Node::COMPOSITE_MEM_SEQUENCE:
            return RunFromStored(*this, now, Result::FAILURE, Result::SUCCEED);
        case Node::DECORATOR_INVERTER:
            if (now.children.empty()) return Result::FAILURE;
            // RUNNING is turned into FAILURE, just as SUCCEED is; an unfinished child is not
            // reported upwards.
            return Update(now.children[0]) == Result::FAILURE ? Result::SUCCEED : Result::FAILURE;
        default:
            break;
    }
    const BehaviourRow* row = FindRow(now.command);
    if (!row) return Result::FAILURE;
    // Set for leaves only, so that the function of the row can look at its own node.
    node = &now;
    return row->run(*this, now.param);
}

}  // namespace game
