#include <gtest/gtest.h>

#include "tests/battle/level_trial.h"

namespace game {
namespace {

// Alone. Once the warlord has fallen, the colossus is for points.
TEST(GveLevel, IsWonByWhoMergesHeroes) {
    const LevelTrial level{.mode = GameMode::gve,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11}};
    ExpectPlayers(
        level,
        {{"good", {.slowness = 0.8, .swaps = true, .equips = true}, 20, 20},
         {"a beginner",
          {.slowness = 1.6,
           .sees_merge = 0.7,
           .sees_pad = 0.4,
           .sees_strength = 0.5,
           .pause_after = 8,
           .pause = 12,
           .first_action = 10,
           .sold_heroes = 1},
          17,
          20},
         {"clumsy",
          {.slowness = 2,
           .sees_merge = 0.5,
           .sees_pad = 0.2,
           .sees_strength = 0.3,
           .pause_after = 6,
           .pause = 15,
           .first_action = 15,
           .sold_heroes = 2},
          2,
          17},
         {"never merges", {.slowness = 1.2, .sees_strength = 0.7, .first_action = 8, .merges = false}, 0, 0},
         {"places two heroes and watches", {.most_actions = 6}, 0, 0}},
        9 * 60);
}

}  // namespace
}  // namespace game
