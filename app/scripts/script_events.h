#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "base/serialization/row.h"
#include "config/records/shared.h"

// What the game and its scripts tell each other.
namespace game {

struct RecommendParams {
    int32_t level = 0;
    int32_t hero_id = -1, session_id = -1;  // -1: of nobody
    int32_t server_flag = 0;
    int32_t game_mode = 0;

    static const tolvi::RecordType Type;
};

}  // namespace game

namespace game::EVENT_DEFINE {

// From the game.
EVENT(YVK_CHANGE_SCENE)
EVENT(LOAD_SCENE_DEPENDENT_PREFAB_FINISH, std::string)  // the scene
EVENT(YVK_OPEN_UI, int32_t, int32_t)                    // a screen of theirs, and the hero or mode of it
EVENT(YVK_CLOSE_UI, int32_t)
EVENT(OPEN_PLAIN_PAGE, std::string)         // in place of one that only they have: its title, a key
EVENT(PVE_CREAT_WORLD_BOSS_ROOM_SUCCESS)    // the boss may be shown
EVENT(WPVP_CREAT_ROOM_SUCCESS)              // and so may the room of a duel between servers
EVENT(WPVP_MATCH_STATE_UPDATE, bool)        // whether it looks for opponents
EVENT(WPVP_MATCH_SUCCESS, int64_t)          // until when both can confirm, in ms
EVENT(TO_RECOMMENDBATTLE, RecommendParams)  // how others have won a level
EVENT(PC_WINDOW_ACTIVE_LOGIN)               // the settings of the servers are there

// From the scripts.
EVENT(YVK_STATE_BACK)  // the player closes their screen
EVENT(YVK_START_BATTLE_STORY)
EVENT(YVK_START_BATTLE_WORLD_BOSS)
EVENT(STONE_STORY_BATTLE_INFO, int32_t)  // the hero whose stone is fought for
EVENT(JSKP_START_BATTLE, int32_t)        // level
EVENT(WPVP_CREAT_ROOM)
EVENT(GOTO_PVP2V2_UI)
EVENT(ACTIVITY_SHOW_REWARD_TIP, tolvi::Rows<ResourceCountVO>, tolvi::Rows<ItemRewardConfigVO>)  // was won

}  // namespace game::EVENT_DEFINE
