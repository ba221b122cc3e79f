#pragma once

#include <cstdint>
#include <string>

namespace game {

// The names of numbered things, in the player's language.
struct Labels {
    static std::string GetChineseNum(int32_t number);  // a word up to ten
    static std::string GetWeekDayName(int32_t day);    // from 1, Monday
    static std::string GetLevelStrByLEvel(int32_t level);
    static std::string GetReourcesName(int32_t type);
    static std::string GetGuildTitleStr(int32_t title);
    static std::string GetRaidSymbol(int32_t number);
    static std::string HeldUntil(int32_t wave);  // how far somebody came who hasn't won

    // Why a room could not be joined, or a message not be sent; "empty" for unknown codes.
    static std::string GetJoinRoomErrorStr(int32_t code);
    static std::string GetChatErrorStr(int32_t code);
};

}  // namespace game
