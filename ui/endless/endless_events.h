#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"
#include "engine/scene/scene_object.h"
#include "net/messages/endless_records.h"
#include "ui/base/loading_animation_state.h"  // the door closes over the screen

// Raised between the screens of the abyss, some of which are scripts.
namespace game::EVENT_DEFINE {

// ---- on the map of levels
EVENT(ENDLESS_DIFFICULTY_CLICK, std::string)  // "click_lv_" and the level that was touched

// ---- in the lobby of a level
EVENT(ENDLESS_RANK_CLOSE, bool, int32_t)                 // whether it was the whole leaderboard, and its page
EVENT(ENDLESS_REWARDTIP_OPEN, int32_t)                   // a row of the daily rewards
EVENT(ENDLESS_CREAT_ROOM_OPEN, int32_t)                  // a level
EVENT(ENDLESS_KEY_ROOM_INFO, S2C_EndlessGVERoomKeyInfo)  // the key of a listed room
EVENT(ENDLESS_GET_USE_KEY_INFO, int32_t)                 // the key in use
EVENT(ENDLESS_UPDATA_SECRET)                             // a level that scripts show has changed
EVENT(ENDLESS_SECRET_ROOM_QUIT, int32_t)                 // the level whose lobby was closed
EVENT(ALCHEMY_SELECT_ID, int32_t)                        // what is open in a handbook, also in battles
// Raised for each row of the daily rewards that is drawn: its wave, and where it stands.
EVENT(ENDLESS_SWEEP_REWARD_TIP, int32_t, engine::Ref<engine::SceneObject>)

// The player goes through a door that a key has opened.
EVENT(ENDLESS_CREATE_ROOM_PLAY_ANIMATION)
EVENT(ENDLESS_ANIMATION_DOOR_OPEN)

// ---- for the entrance that scripts open
EVENT(ENDLESS_OPEN_ENTERUI)
EVENT(ENDLESS_CLOSE_ENTERUI)

}  // namespace game::EVENT_DEFINE
