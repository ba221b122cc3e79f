#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/behavior_node.h"
#include "config/records/behaviour.h"

namespace game {

// The behaviour trees of enemies, as far as they can be followed: a node that names what does not exist, that
// lacks parameters or that leads back to itself is broken, and always fails.
class BehaviourTrees {
  public:
    struct Node {
        BehaviorNode command{};
        bool is_sound = true;
        int32_t memory = 0;  // its slot, among those of its tree
        std::vector<int32_t> children;
        std::vector<int32_t> param;
        std::vector<PBehaveOperationData> operations;
        PBehaveEffectData effect;
        int32_t dialog = -1;
    };
    struct Tree {
        int32_t node = -1;
        int32_t mem_composite_count = 0;
        int32_t key_count = 0;
    };

    BehaviourTrees() = default;
    explicit BehaviourTrees(const PBehaveManagerVO& table);

    // Null, and an error in the log, for an unknown one.
    const Tree* GetBehaveTreeVO(int32_t index) const;
    const Node& GetBehaveNodeVO(int32_t index) const { return nodes_[static_cast<size_t>(index)]; }
    // What the most demanding tree needs.
    int32_t mem_composite_max() const { return mem_composite_max_; }
    int32_t blackboard_bucket_max_size() const { return blackboard_bucket_max_size_; }

  private:
    // False for a place without a node, or one that is on the way to itself.
    bool Check(const Tree& tree, int32_t place, std::vector<int32_t>& way);

    std::vector<Tree> trees_;
    std::vector<Node> nodes_;
    int32_t mem_composite_max_ = 0;
    int32_t blackboard_bucket_max_size_ = 0;
};

}  // namespace game
