#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// Of the game's announcements.
namespace game::EVENT_DEFINE {

EVENT(GAMENOTICE_DOWNLOAD_MENU_FINISH)               // also when there's none to be had
EVENT(GAMENOTICE_DOWNLOAD_INFO_FINISH, int32_t)      // the same of the notice with this id
EVENT(GAMENOTICE_SELECT_MENU, int32_t, std::string)  // id and address; -1: none
EVENT(GAMENOTICE_REMOVE_RED, int32_t)                // the player has opened it
EVENT(GAMENOTICE_LOAD_FINISH)                        // all of it is seen
EVENT(GAMENOTICE_UI_CLOSE)

}  // namespace game::EVENT_DEFINE
