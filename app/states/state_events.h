#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// Where the game is, and where it should go.
namespace game::EVENT_DEFINE {

EVENT(SET_GAME_STATE, std::string)
EVENT(SET_GAME_STATE_PARAM, std::string, int32_t)
// By the state's name, when its screens are there and when it ends.
EVENT_FAMILY(GAME_STATE_CHANAGED_ENTER)
EVENT_FAMILY(GAME_STATE_CHANAGED_EXIT)
EVENT(UPDATE_LOADING_PROGRESS, float, float)  // of 1, seconds until it's shown
EVENT(LEVELUP_GOTO, int32_t)
// A player whose page is wanted, and whether the way back leads there again.
EVENT(INDIVIDUA_OPEN_MAIN_PAGE_UI, int32_t, bool)

EVENT(RECONNECT_OVER)
EVENT(RECONNECT_SUCCESS)

}  // namespace game::EVENT_DEFINE
