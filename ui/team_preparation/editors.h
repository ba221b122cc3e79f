#pragma once

#include <cstdint>

#include "base/event.h"

// The things that a preset refers to are edited on screens of other families, which listen for these events.
// A button whose event nobody listens for is hidden.
namespace game::EVENT_DEFINE {

EVENT(EDIT_BATTLE_ARRAY, int32_t, int32_t,
      int32_t)                                  // BattleArrayEditUI: team, ban pool, 1 co-op or 2 endless
EVENT(EDIT_MY_TEAM, int32_t, int32_t, int32_t)  // MyTeamPopUI: team, 0 usual or 1 fair duels, ban pool
EVENT(EDIT_BAN_POOL, bool, int32_t, int32_t)    // HeroBanPoolUI: whether not for duels, their kind, pool
EVENT(EDIT_EMOJIS, bool)                        // UserEmojiUI: whether not for duels
EVENT(RECOMMENDBATTLE_CLOSE)                    // others' teams were looked at, and some may be taken over

}  // namespace game::EVENT_DEFINE
