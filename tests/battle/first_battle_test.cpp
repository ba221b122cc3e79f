#include <gtest/gtest.h>

#include "tests/battle/level_trial.h"

namespace game {
namespace {

// Everybody draws from the same heroes.
TEST(FirstBattle, IsWonByWhoMergesHeroes) {
    const LevelTrial level{.mode = GameMode::single_prologue,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 4, 5, 6, 7}};
    ExpectPlayers(level,
                  {{"good", players::good, 20, 20},
                   {"beginner", players::beginner, 18, 20},
                   {"clumsy", players::clumsy, 4, 18},
                   {"never merges", players::never_merges, 0, 0},
                   {"only watches", players::only_watches, 0, 0}},
                  6 * 60);
}

}  // namespace
}  // namespace game
