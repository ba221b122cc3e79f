#pragma once

#include <cstdint>

#include "battle/robots/scripted_player.h"

namespace game {

// A phase of a raid as friends fight it on the server: so many people in each room, robots on the other
// seats. One of the last room may lose his connection for good, sleep, or leave with all others of his room.
//
//     EXPECT_TRUE((RaidParty{.level = 2, .phase = 1, .lost_at = 30}.Wins(seed)));
struct RaidParty {
    int32_t level = 1;
    int32_t phase = 0;         // from 0
    int32_t people = 2;        // in each room
    int32_t lost_at = 0;       // seconds; 0: nobody
    int32_t keeps_place = 30;  // for so many seconds; 0: he has left by the menu
    int32_t asleep_at = 0;
    ScriptedPlayer::Style style = players::good;
    int32_t deserted_at = 0;

    bool Wins(int32_t seed) const;
};

}  // namespace game
