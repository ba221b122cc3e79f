#pragma once

#include <cstdint>
#include <string>

#include "base/ordered_map.h"

namespace game {

struct ReadySquadInfo;

// What a team of the player does in the guild war, and what he can do about it now.
struct OwnWarTeam {
    enum class Step { None, Send, SpeedUp, Revive };

    std::string deed;   // "前往赤霄"
    int64_t until = 0;  // ms of the server's clock; 0: it goes on
    Step step = Step::None;

    static OwnWarTeam Of(const ReadySquadInfo& team);
    // Where it is, or where it's going.
    static int32_t CityOf(const ReadySquadInfo& team);

    // What the next revival costs of an item; 0: nothing.
    static int32_t RevivalPrice();
    // The player's team by its index, or with -1 all that can go. Those in the main city, too. False when
    // nobody can.
    static bool Send(int32_t city, int32_t index = -1);
};

std::string WarCityName(int32_t city);

}  // namespace game
