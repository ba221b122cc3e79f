#pragma once

#include <cstdint>

#include "base/event.h"

// Events of the lobby for battles side by side.
namespace game::EVENT_DEFINE {

EVENT(SELECT_GVESELECT, int32_t)               // the player has touched a level
EVENT(INITSELECT_GVESELECT, int32_t, int32_t)  // a chapter and the level that is chosen in it
EVENT(GVE_CHAPTER_MOVEFINISH, int32_t)         // the player has pulled this chapter into view
EVENT(GVES_MAPLOADFINISH)                      // the map of a chapter is there
EVENT(GVE_UNLOCKINFO, int32_t, bool)           // whether the player reads what opens this level
EVENT(GVECHAPTER_CLOSE)
EVENT(GVE_REWARD_SHOW, int32_t, bool)  // the rewards of this row are put away, or seen again
EVENT(GVE_MULTIPLE_NUM, int32_t)       // of the rewards, as the player has chosen

EVENT(GVE_ROOM_CHOOSE_LEVEL, int32_t)     // in a list of levels
EVENT(CREATE_ROOM_CHOOSE_LEVEL, int32_t)  // the same
EVENT(FILTERROOMUI_CLOSE, int32_t)        // the place to return to

}  // namespace game::EVENT_DEFINE
