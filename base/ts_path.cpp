#include "base/ts_path.h"

#include "engine/core/text.h"

namespace tolvi::navmesh {

static std::string NameOf(PathNodeType type) {
    switch (type) {
        case PathNodeType::Invalid:
            return "Invalid";
        case PathNodeType::MoveCrouch:
            return "MoveCrouch";
        case PathNodeType::MoveWalk:
            return "MoveWalk";
        case PathNodeType::JumpUpFirstNode:
            return "JumpUpFirstNode";
        case PathNodeType::JumpUpSecondNode:
            return "JumpUpSecondNode";
        case PathNodeType::JumpDownFirstNode:
            return "JumpDownFirstNode";
        case PathNodeType::JumpDownSecondNode:
            return "JumpDownSecondNode";
    }
    return engine::Concat(type);
}

std::string TSPathNode::ToText() const {
    return engine::Concat("type ", NameOf(type), "pos x", position.x.ToFloat(), "pos y ",
                          position.y.ToFloat(), "pos z", position.z.ToFloat());
}

}  // namespace tolvi::navmesh
