#pragma once

#include <string>

#include "base/event.h"

// Events that battles and screens raise alike.
namespace game::EVENT_DEFINE {

EVENT(TIPS, std::string)  // a line that passes over the screen

}  // namespace game::EVENT_DEFINE
