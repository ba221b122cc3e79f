#pragma once

#include <cstdint>

#include "tools/local_server/server_feature.h"

namespace game {

// Whether he who asks has reported this player, which he can do once.
bool HasReported(const Asked& asked, int32_t player);

}  // namespace game
