#pragma once

#include <cstdint>
#include <string>

// Which dragon the heroes of a player can hurt: RaidPlayerColor, 0 without one.
namespace game::TokenColor {

int32_t Of(int32_t session_id);  // of the own room
int32_t Own();
// The name of the scale, such as "黑龙鳞".
std::string NameOf(int32_t color);

}  // namespace game::TokenColor
