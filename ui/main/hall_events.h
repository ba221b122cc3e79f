#pragma once

#include <cstdint>

#include "base/event.h"

// Events of the hall, and of the pages that it opens.
namespace game::EVENT_DEFINE {

EVENT(SHOW_MAIN_UI)  // the pet has come in
EVENT(SHOW_ROOM_UI)  // the pet sets off for a battle
EVENT(ON_MAIN_UI_ENABLE)
EVENT(ON_MAIN_UI_DISENABLE)
EVENT(ON_INIT_MAIN_UI_CONTROL)  // the hall's scripts are there
EVENT(REFRESH_NEW_YEAR_OPEN)
inline constexpr tolvi::Event<bool> START_OFFLINE_TIME_COUNTDOWN{"RESET_OFFLINE_TIME"};  // whether it runs
EVENT(OPEN_SINGLE_CAMERA, int32_t)                                                       // PetCameraType
EVENT(REFRESH_RESOURCE_TOP_ITEM, int32_t, int32_t)  // the item that is shown, and the one in its place

EVENT(POP_TIPUI_CLOSE)  // the player has read that he has grown, or that something has opened; the next
                        // message may come
EVENT(ENDLESS_OPENTIPS_CLOSE)  // the same, for the endless mode
EVENT(LEVELUP_SELECT, int32_t)
EVENT(TOUCH_JUMP_BUTTON, bool)  // whether the player is on his way out of a room, to what a level has opened
EVENT(CLOSE_LIMIT_TIPS)         // the player has closed what told of a weekly limit

EVENT(HIDE_TITLE_ANIMATION)  // the titles that players wear have been seen

EVENT(OPEN_SHOP_UI)           // scripts lead to the main shop, on the page that they have chosen
EVENT(JUMP_TO_SHOP, int32_t)  // or on this one
EVENT(JUMP_TO_MESSAGE)
EVENT(JUMP_TO_VISITOR)
EVENT(JUMP_TO_FANS)
EVENT(INDIVIDUA_OPEN_USER_INFO, int32_t)  // session id

}  // namespace game::EVENT_DEFINE
