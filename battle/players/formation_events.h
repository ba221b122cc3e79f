#pragma once

#include <cstdint>

#include "base/event.h"
#include "battle/players/player_items.h"
#include "engine/math/fixed_vector.h"

// What screens hear of anima stones and of the formations that they fill. Families are named by the player's
// id.
namespace game::EVENT_DEFINE {

EVENT_FAMILY(REFRESH_ANIMA_BACKPACK)
EVENT_FAMILY(REFRESH_ANIMA_REDDOT)
EVENT_FAMILY(REFRESH_MAGIC_FORMATION_BACKPACK)
EVENT_FAMILY(SHOW_ANIMA_ACTIVATE_EFFECT, int32_t)                // 1: every stone fits its place
EVENT(SHOW_DROP_ANIMA, int32_t, DropEquipVO, engine::FixedVec3)  // session id, what falls, where
EVENT(MAGIC_FORMATION_PLAY_EFFECT, MagicFormation)
EVENT(MAGIC_FORMATION_DITAI_EFFECT, int32_t, bool)  // pad, whether a formation works there

}  // namespace game::EVENT_DEFINE
