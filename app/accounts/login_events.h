#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

namespace game {

struct S2C_ServerInfo;

// The way from the account into the game.
namespace EVENT_DEFINE {

EVENT(ACCOUNT_USER_LOGIN, std::string)            // whom the game server lets in
EVENT(ACCOUNT_USER_LOGIN_FINISH, S2C_ServerInfo)  // the server that is proposed
EVENT(AUTHENTICATION, bool)                       // whether the player has to say who he is
EVENT(CHOOSE_SERVER_GROUP_ITEM, int32_t)          // region
EVENT(SERVER_LIST_WANTED)                         // GET_SERVER_LIST brings it
EVENT(SERVER_OPEN_TIME)                           // it isn't open yet
EVENT(SERVER_OPEN_TIME_FINISH)
EVENT(GAME_USER_LOGIN)  // start was pressed
EVENT(CHECK_GAME_LOGIN_FINISH)
EVENT(GOTO_START_GAME)
EVENT(GET_GVE_SHOP_PUSH)
EVENT(PET_PRELOAD)

EVENT(OPEN_LOGIN_GOB)
EVENT(GAME_LOGIN_CHANGE_ACCOUNT)
EVENT(GAME_LOGIN_AUTH, std::string)  // whom the game server lets in
// The text, whether to sign in anew, what to do when it's closed.
EVENT(GAME_LOGIN_SHOW_ERROR, std::string, bool, engine::Callback<void()>)
EVENT(ACCOUNTBAN, int32_t)

}  // namespace EVENT_DEFINE

}  // namespace game
