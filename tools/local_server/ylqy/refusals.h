/*
 * Holds the refusal that a request for a battle gets.
 */
#pragma once

#include "tools/local_server/refusals.h"

namespace game::refused {

constexpr Refused NoBattles{2155};

}  // namespace game::refused
