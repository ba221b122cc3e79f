#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/math/vector.h"

namespace game {

// A line about a player, which the players of his side read in the battle's chat.
struct BattleTipsInfo {
    std::string tips_text;
    bool is_blue_team = false;
    int32_t text_type = 0;  // 1: it also passes over the screen
};

// Something that a player has got, shown at the place where he got it.
struct ShowResourceTipVO {
    int32_t type = 0;  // 0 or 1: how it looks
    int32_t num = 0;
    engine::Vec3 position;  // metres of the view
    float show_time = 1;    // seconds
};

// Raised for messages that pass over the screen of a battle.
namespace EVENT_DEFINE {

EVENT(BATTLE_TIPS, BattleTipsInfo)
EVENT(SEND_MESSAGE_QUICK_CHAT, std::string, int32_t)  // text, session id of who says it
EVENT(RESOURCE_TIPS, ShowResourceTipVO)
EVENT(POPULATION_CHANGE_TIPS)       // the hero's place has arrived at the counter
EVENT(POPULATION_SHOW_LIMIT, bool)  // whether there is no room for the pressed hero
EVENT(GUIDE_SHOW_BATTLETIPS, std::string)
EVENT(PVP_TIPS, std::string, float)      // text, seconds
EVENT(PVP_HP_TIP, std::string, int32_t)  // key of a text; 0: good news

}  // namespace EVENT_DEFINE

}  // namespace game
