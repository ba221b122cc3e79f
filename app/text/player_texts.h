#pragma once

#include <cstdint>
#include <string>

namespace game {

// What screens say of a player.
struct PlayerTexts {
    static std::string Level(int32_t level);
    static std::string Age(int32_t age);  // that of minors isn't told
    // Of what friends and members of a guild do: PlayerCard::online. Nothing for what isn't known.
    static std::string Online(int32_t state);
    static std::string Distance(int32_t metres);
    // "38%", and "0%" without battles.
    static std::string WinRatio(int64_t wins, int64_t battles);
    // A text that others have written; "empty" and nothing are none.
    static bool IsTold(const std::string& text);
};

}  // namespace game
