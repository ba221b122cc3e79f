#pragma once

#include <cstdint>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(TOWER_CHALLENGE_INFO)  // the home asks how things stand
EVENT(TOWER_UPDATE_REWARD_RED_DOT)
// Events about a saved climb of two players. Arguments: its index.
EVENT(TOWER_TEAM_CONTINUE_ARCHIVE, int32_t)
EVENT(TOWER_CREAT_TEAM_ARCHIVE, int32_t)
EVENT(TOWER_TEAM_DELETE_ARCHIVE, int32_t)

// Events that scripts raise.
EVENT(TOWER_OPEN_ENTERUI)
EVENT(TOWER_CLOSE_ENTERUI)

// ---- before a climb, and when heroes join it
EVENT(TOWER_INIT_RECRUIT_HERO_FINISH)  // the climb begins
EVENT(TOWER_RECRUIT_CHOOSE_HERO_ITEM)
EVENT(TOWER_RECRUIT_HERO, int32_t, int32_t)  // the kind, and who
EVENT(TOWER_RECRUIT_GIVE_UP)
EVENT(TOWER_PREPARE_CHOOSE_RECRUIT_COUPON, int32_t)
EVENT(TOWER_USE_RECRUIT_HERO, int32_t, int32_t)  // a place of the coupon, and its kind of heroes
EVENT(TOWER_REPLACE_CHOOSE_HERO_ITEM)
EVENT(TOWER_WAR_CHOOSE_HERO)

// ---- on the map
EVENT(TOWER_UPDATE_MAP_NODE)
EVENT(TOWER_CHOOSE_MAP_NODE)
EVENT(TOWER_CHOOSE_PATH_BATTLE)
EVENT(TOWER_CHOOSE_SHOP_ITEM)
EVENT(TOWER_SHOW_HYKES_TIPS)
EVENT(TOWER_OPEN_COLLECT_UI)
EVENT(TOWER_OPEN_WAR_HERO_UI)
EVENT(TOWER_CHOOSE_COLLECT_ITEM)
EVENT(TOWER_EXCHANGE_SHOP_CHOOSE_ITEM)

// ---- after battles
EVENT(TOWER_BATTLE_FINISH)            // the end of the climb is to be shown
EVENT(TOWER_BATTLE_FINISH_CLOSE)      // the player has closed it
EVENT(TOWER_BATTLE_CONTINUE_ARCHIVE)  // on with the climb
EVENT(TOWER_CONTINUE_ARCHIVE_FINISH)  // the climb is loaded
EVENT(ACTIVITY_TOWER_CLOSE_HOME_UI)
EVENT(ACTIVITY_TOWER_CHALLENGE, int32_t)  // raised by the activity's own screen

}  // namespace game::EVENT_DEFINE
