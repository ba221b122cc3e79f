#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// What players say to each other in a battle.
namespace game::EVENT_DEFINE {

EVENT(BATTLE_EMOJI_CD, bool)          // the player has sent one, and rests
EVENT(BATTLE_EMOJI_REFRESH, int32_t)  // the player's own emoji has been seen
EVENT(BATTLE_QUICK_CHAT_CD, bool)     // the player's own phrase has been said
// While the player edits his phrases: SELECT names the one on offer that he has touched, REMOVE one that he
// drops, and ADD the place for the one that he has touched.
EVENT(QUICK_CHAT_SELECT, std::string)
EVENT(QUICK_CHAT_REMOVE, std::string)
EVENT(QUICK_CHAT_ADD, int32_t)
EVENT(CHAT_MESSAGE_TO_QUICK, std::string, int32_t)  // a line of the battle's chat, and who wrote it
// For the chat's window: the phrase, who says it, whether it's a phrase, and the emoji if it isn't.
inline constexpr tolvi::Event<std::string, int32_t, bool, int32_t> QUICK_MESSAGE_TO_CHAT{
    "QUICK_CHAT_MESSAGE_TIPS"};

}  // namespace game::EVENT_DEFINE
