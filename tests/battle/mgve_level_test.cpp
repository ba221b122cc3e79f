/*
 * Sets five ways of playing, from good to only watching, against one mgve level and expects less
 * of them the worse they play.
 */
#include <gtest/gtest.h>

#include "tests/battle/level_trial.h"

namespace game {
namespace {

// Alone. The raider and his captain have to fall in time.
TEST(MGveLevel, IsWonByWhoMergesHeroes) {
    // The pads name 0 to 11 once each, in an order of their own: twelve places for nine heroes.
    const LevelTrial level{.mode = GameMode::mgve,
                           .battle_level = 1,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11}};
    ExpectPlayers(level,
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, 4, 5},
                   {"clumsy", players::clumsy, 0, 4},
                   {"never merges", players::never_merges, 0, 0},
                   {"only watches", players::only_watches, 0, 0}},
                  9 * 60);
}

}  // namespace
}  // namespace game
