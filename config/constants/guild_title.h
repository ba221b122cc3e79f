#pragma once

#include <cstdint>

namespace game {

// What somebody is in his guild, and what that allows him. Client and server ask the same.
enum class GuildTitle : int32_t { None = 0, Leader = 1, Elder = 2, Member = 3 };

// Sees who wants to join, and changes what the guild shows of itself.
constexpr bool MayManage(GuildTitle own) {
    return own == GuildTitle::Leader || own == GuildTitle::Elder;
}
constexpr bool MayExpel(GuildTitle own, GuildTitle other) {
    return MayManage(own) && own < other;
}
// Makes elders, and hands the guild over.
constexpr bool MayGiveTitles(GuildTitle own) {
    return own == GuildTitle::Leader;
}

}  // namespace game
