#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// Of the game's announcements, and of the short notes that pass along the top of the hall.
namespace game::EVENT_DEFINE {

EVENT(SEND_NOTE_MESSAGE_ANY, std::string, int32_t)  // a text, and its NoteType
EVENT(SEND_NOTE_MESSAGE_MANUAL, int32_t, bool)      // a kind of reminder, and whether it's wanted
EVENT(SHOW_SYSTEM_NOTICE)                           // what passes just now no longer counts

EVENT(GAMENOTICE_DOWNLOAD_MENU_FINISH)               // also when there's none to be had
EVENT(GAMENOTICE_DOWNLOAD_INFO_FINISH, int32_t)      // the same of the notice with this id
EVENT(GAMENOTICE_SELECT_MENU, int32_t, std::string)  // id and address; -1: none
EVENT(GAMENOTICE_REMOVE_RED, int32_t)                // the player has opened it
EVENT(GAMENOTICE_LOAD_FINISH)                        // all of it is seen
EVENT(GAMENOTICE_UI_CLOSE)

}  // namespace game::EVENT_DEFINE
