#pragma once

#include <cstdint>

#include "tools/local_server/server_feature.h"

namespace game {

// What the player's noble rank adds to something.
int32_t Privilege(const Asked& asked, const Player& player, int32_t kind);
// What his rank as a god adds, which rises with the payments of nobles; 0 without such a rank.
int32_t GodPrivilege(const Asked& asked, const Player& player, int32_t kind);
Said TellGodLevel(const Asked& asked);

}  // namespace game
