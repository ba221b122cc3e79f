#pragma once

#include <cstdint>

#include "battle/players/refusal.h"

namespace game {

// The player's own skill.
namespace InGameShopManager {

// `arg1` is a place on the bench or an item, for the skills that need one. Players without a skill may try,
// too.
Refusal PlayerUseSkill(int32_t session_id, int32_t current_wave, int32_t arg1, int32_t arg2);

}  // namespace InGameShopManager

}  // namespace game
