#pragma once

#include <string>

#include "engine/scene/component.h"

namespace game {

// Notes for tools that make code from the template of a screen: the class of an object, and the name of a
// list.
struct ZQCodeBuilderComponent : engine::Component {
    std::string className = "Component";
};
struct ZQCodeBuilderList : engine::Component {
    std::string varName = "item_list";
};

}  // namespace game
