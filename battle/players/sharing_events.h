#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// What screens hear of things that team mates leave to each other.
namespace game::EVENT_DEFINE {

EVENT(REFRESH_SHARE_EQUIPMENT_AND_HERO)
EVENT_FAMILY(BUY_SHARE_HERO)  // by whose shop it was

// Lines about all players.
EVENT(BATTLE_TIP_SHOP_SHARE_HERO_TIPS, std::string, int32_t, bool, int32_t)  // who, hero, is_blue, session id
EVENT(BATTLE_TIP_BUY_SHARE_HERO_TIPS, std::string, std::string, int32_t,
      bool)                                                          // buyer, seller, hero, is_blue
EVENT(BATTLE_TIP_BUY_SHARE_POOL_HERO, int32_t, int32_t)              // hero, session id
EVENT(SEND_MESSAGE_QUICK_CHAT_EX, int32_t, int32_t, int32_t)         // session id, hero, a price too high
EVENT(BATTLE_TIP_SHARE_BACK_HERO, int32_t, int32_t)                  // session id, hero
EVENT(BATTLE_TIP_RECEIVE_SHARE_HERO, int32_t, int32_t, std::string)  // hero, session id, from whom
// What happened, session id, equipment.
EVENT(BATTLE_TIP_SHARE_EQUIPMENT, std::string, int32_t, int32_t)
EVENT(BATTLE_TIP_SHARE_ALCHEMY_EQUIPMENT, std::string, int32_t, int32_t)
EVENT(BATTLE_TIP_RECEIVE_SHARE_EQUIPMENT, std::string, int32_t, int32_t)
EVENT(BATTLE_TIP_RECEIVE_SHARE_ALCHEMY_EQUIPMENT, std::string, int32_t, int32_t)

}  // namespace game::EVENT_DEFINE
