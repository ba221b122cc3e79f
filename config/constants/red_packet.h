#pragma once

#include <cstdint>

// Red packets of guilds. Client and server ask the same.
namespace game {

// How the jade in one is shared out: evenly, or by luck.
enum class REDPACK_TYPE : int32_t { NORMAL = 1, LUCK = 2 };
// How it stands for a player: he may take a share, all are gone, the time is over, he has taken his.
enum class REDPACK_STATE : int32_t { CANGET = 1, FINISH = 2, TIMEOUT = 3, SELF_RECEIVED = 4 };
// For what the tables have lines: to send one with, or to answer without a share or with one.
enum class REDPACK_DIALOGUE_TYPE : int32_t { SEND = 1, ROAST = 2, THANK = 3 };

// In UTF-16 units.
inline constexpr int longest_greeting = 6;
inline constexpr int longest_answer = 20;

}  // namespace game
