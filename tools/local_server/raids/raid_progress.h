#pragma once

#include <cstdint>

#include "tools/local_server/server_feature.h"

namespace game {

// Whether the phase that begins with this battle level is open for him: he has won the one before it.
bool IsRaidOpen(const Asked& asked, int32_t battle_level);

}  // namespace game
