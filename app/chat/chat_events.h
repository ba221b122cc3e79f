#pragma once

#include <cstdint>
#include <string>

#include "app/chat/chat_lists.h"
#include "base/event.h"
#include "config/constants/chat_channel_type.h"

// What the chat tells. Nothing of it carries a list: whoever shows one reads it anew
// (ChatDataManager::GetChatListOfType).
namespace game::EVENT_DEFINE {

// A page has a new line; true: it has many, as its channel has just been joined.
EVENT(REFRESH_ALL_CHAT, bool, ChatChannelType)
// The same for those who show only some of them.
EVENT(REFRESH_LOBBY_ONE_CHAT)
EVENT(REFRESH_ALL_CALL_UP_ONE_CHAT)
EVENT(REFRESH_GUILD_ONE_CHAT)
EVENT(REFRESH_GUILD_WAR_ONE_CHAT)
EVENT(REFRESH_DISPATCH_ONE_CHAT)
EVENT(REFRESH_BATTLE_NOSYSTEM_CHAT)          // rooms, battles, and the common channels of modes
EVENT(REFRESH_BATTLE_CHAT)                   // each line of a battle, those of the system too
EVENT(REFRESH_FRIEND_ONE_CHAT, std::string)  // the other one's channel
EVENT(REFRESH_TEMP_ONE_CHAT, std::string)
EVENT(SEND_BATTLE_CHAT_TIPS, ChatLine)  // passes over the battle

EVENT(REFRESH_TEMP_USER_LIST)       // who has a chat with the player, and is no friend
EVENT(REFRESH_LATELY_FRIEND_LIST)   // friends with whom he has talked today
EVENT(REFRESH_TEMP_CHANNEL_UNREAD)  // there is more to read, or less
EVENT(SHOW_FRIEND_CHAT, int32_t)    // the open window turns to this player
EVENT(SHOW_TEMP_CHAT, int32_t)

// With whom the player talks alone, of those in the window; -1: nobody. Of a friend also whether in a battle.
EVENT(CHOOSE_FRIEND, int32_t, bool)
EVENT(CHOOSE_TEMP, int32_t)
EVENT(SET_MESSAGE_UNREAD_INFO, bool)  // whether the open page has lines below what is seen of it

EVENT(REFRESH_CHAT_EMOJI_TAG, int32_t)  // another page of emojis is to be seen
EVENT(CHAT_TIME_LIMIT)                  // he has just said something, and has to wait
EVENT(GUILD_NEW_REDPACK, std::string)
EVENT(REFRESH_REDPACK_STATE)
EVENT(REFRESH_REDPACK_TAG)
EVENT(REFRESH_DISPATCH_STATE)
EVENT(HERO_DISPATCH_HELP, int32_t, int32_t, int32_t)  // with this level and task of somebody

}  // namespace game::EVENT_DEFINE
