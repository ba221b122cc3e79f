#pragma once

#include <cstdint>

#include "tools/local_server/server_feature.h"

namespace game {

// Whether the asking player has reported this one before. That counts only once.
bool HasReported(const Asked& asked, int32_t player);

}  // namespace game
