#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// What players say to each other in a battle.
namespace game::EVENT_DEFINE {

EVENT(BATTLE_EMOJI_CD, bool)          // the player has sent one, and rests
EVENT(BATTLE_EMOJI_REFRESH, int32_t)  // his own has been seen
EVENT(BATTLE_QUICK_CHAT_CD, bool)     // the same after a phrase
// The player chooses his phrases: one on offer, one to go, and the place for the chosen one.
EVENT(QUICK_CHAT_SELECT, std::string)
EVENT(QUICK_CHAT_REMOVE, std::string)
EVENT(QUICK_CHAT_ADD, int32_t)
EVENT(CHAT_MESSAGE_TO_QUICK, std::string, int32_t)  // a line of the battle's chat, and who wrote it
// For the chat: a phrase, who says it, whether it's one, and else the emoji.
inline constexpr tolvi::Event<std::string, int32_t, bool, int32_t> QUICK_MESSAGE_TO_CHAT{
    "QUICK_CHAT_MESSAGE_TIPS"};

}  // namespace game::EVENT_DEFINE
