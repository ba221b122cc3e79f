#pragma once

#include <cstdint>

namespace game {

// The pages of the chat, each with the lines of a channel or of several. Lines carry these numbers.
enum class ChatChannelType : int32_t {
    Chat_Channel_Null = -1,
    Chat_Channel_World = 0,
    Chat_Channel_Friend = 1,
    Chat_Channel_Guild = 2,
    Chat_Channel_Temp = 3,  // with somebody who is no friend
    Chat_Channel_Playwith = 4,
    Chat_Channel_System = 5,
    Chat_Channel_Team = 6,  // a room or a battle
    Chat_Channel_Pvp_Common_Room = 7,
    Chat_Channel_Mgve_Common = 8,
    Chat_Channel_Mgve_Call = 9,  // calls into rooms, as the other ones below
    Chat_Channel_ALL_Call_UP = 10,
    Chat_Channel_TOWER_COMMON = 11,
    Chat_Channel_GuildWar = 12,
    Chat_Channel_Bsyz_Common = 13,
    Chat_Channel_Bsyz_Call = 14,
    Chat_Channel_Raid_Common = 15,
    Chat_Channel_Raid_Call = 16,
    Chat_Channel_Raid_Big_Team = 17,
    Chat_Channel_Ylqy_Common = 18,
    Chat_Channel_Ylqy_Call = 19,
    Chat_Channel_Dispatch = 20,
};

// What a line of the chat is.
enum class CHAT_MESSAGE_TYPE : int32_t {
    NORMAL = 0,
    GAME_INVATE = 1,  // a call into a room
    EMOJI = 2,
    RECORD_CHAT = 3,  // a voice
    PLAYWITH_JUMP = 4,
    RECORD_CHAT_READ = 5,
    SYSTEM = 6,
    QUICK = 7,  // a phrase of a battle
    REDPACK = 8,
    DISPATCH = 9,
    WING = 10,
};

}  // namespace game
