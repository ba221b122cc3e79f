#pragma once

#include <cstdint>
#include <vector>

#include "battle/robots/scripted_player.h"

namespace game {

// A phase as somebody fights it on his own machine: beside him three robots, and more in the other rooms.
//
//     const LocalRaid::Result result = LocalRaid{.level = 2, .phase = 1}.Play();
//     EXPECT_TRUE(result.won);
struct LocalRaid {
    int32_t level = 1;
    int32_t phase = 0;  // from 0
    int32_t difficulty = 1;
    // Whether he takes part in votes and riddles, as a robot would.
    bool answers = true;
    ScriptedPlayer::Style style = players::good;
    std::vector<int32_t> heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900};
    std::vector<int32_t> pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11};  // the best first

    struct Result {
        bool won = false;
        int32_t seconds = 0;
    };
    // Keeps a recording when RECORD_BATTLES names a folder: raid_2_1_won.json.
    Result Play(int32_t seed = 1) const;
};

}  // namespace game
