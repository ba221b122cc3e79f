#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/fixed_vector.h"

namespace tolvi::navmesh {

enum class PathResultType : int32_t {
    Valid = 1,
    BestFit = 0,
    InvalidAgentOutsideNavmesh = -1,
    InvalidTargetOutsideNavmesh = -2,
    InvalidNoPath = -3,
    InvalidExceedTimeLimit = -4,
    InvalidInternalIssue = -10,
};

// How a node is reached.
enum class PathNodeType : int32_t {
    Invalid = -1,
    MoveCrouch = 2,
    MoveWalk = 3,
    JumpUpFirstNode = 4,
    JumpUpSecondNode = 5,
    JumpDownFirstNode = 6,
    JumpDownSecondNode = 7,
};

struct TSPathNode {
    engine::FixedVec3 position;
    PathNodeType type = PathNodeType::Invalid;

    engine::FixedVec2 Position2D() const { return position.XZ(); }
    // For logs.
    std::string ToText() const;
};

// A way that a unit walks node by node.
class TSPath {
  public:
    std::vector<TSPathNode> pathNodes;
    PathResultType pathType = PathResultType::InvalidNoPath;
    int32_t owner_smid = -1;  // the unit that walks it
    engine::FixedVec3 pathFallbackPosition;

    bool valid() const { return pathType == PathResultType::Valid && owner_smid != -1; }

    // The fallback position when there are no nodes.
    TSPathNode currentNode() const {
        return current_ < pathNodes.size() ? pathNodes[current_] : TSPathNode{pathFallbackPosition};
    }
    engine::FixedVec2 currentV2() const { return currentNode().Position2D(); }
    // Answers whether there was another one.
    bool MoveToNextNode() {
        if (current_ + 1 >= pathNodes.size()) return false;
        ++current_;
        return true;
    }

  private:
    size_t current_ = 0;
};

}  // namespace tolvi::navmesh
