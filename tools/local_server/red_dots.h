#pragma once

#include <initializer_list>
#include <utility>

#include "config/constants/red_dot_type.h"
#include "tools/local_server/say.h"

namespace game {

// Tells a player where something new waits for him, and where nothing does any more. The other dots stay.
Said TellRedDots(std::initializer_list<std::pair<RedDotType, bool>> dots);

}  // namespace game
