#pragma once

#include <cstdint>
#include <string>

#include "base/ordered_map.h"

namespace game {

struct ReadySquadInfo;

// What one of the player's teams does in the guild war, and what he can do with it now.
struct OwnWarTeam {
    enum class Step { None, Send, SpeedUp, Revive };

    std::string deed;   // "前往赤霄"
    int64_t until = 0;  // ms of the server's clock; 0: it goes on
    Step step = Step::None;

    static OwnWarTeam Of(const ReadySquadInfo& team);
    // The city where the team is, or to which it goes.
    static int32_t CityOf(const ReadySquadInfo& team);

    // How many items the next revival costs; 0: it's free.
    static int32_t RevivalPrice();
    // Sends a team to a city; with -1 all that can go, also those in the main city. False when none can.
    static bool Send(int32_t city, int32_t index = -1);
};

std::string WarCityName(int32_t city);

}  // namespace game
