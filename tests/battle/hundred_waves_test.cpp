#include <gtest/gtest.h>

#include "tests/battle/level_trial.h"

namespace game {
namespace {

// The abyss has a hundred waves, and few see the last one.
LevelTrial Abyss() {
    return {.mode = GameMode::endless,
            .battle_level = 1,
            .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
            .pads = {3,  4, 2, 5, 12, 13, 11, 20, 21, 19, 1,  6,  10, 14, 18,
                     22, 0, 7, 9, 15, 17, 23, 25, 26, 8,  16, 24, 27, 28, 29}};
}

struct Climber {
    const char* name;
    ScriptedPlayer::Style style;
    int32_t least, most;  // waves
    int32_t players = 1;

    friend void PrintTo(const Climber& climber, std::ostream* out) { *out << climber.name; }
};

class HundredWaves : public ::testing::TestWithParam<Climber> {};

TEST_P(HundredWaves, TellWhoPlays) {
    const Climber& climber = GetParam();
    LevelTrial level = Abyss();
    level.players = climber.players;
    const LevelTrial::Result result = level.Play(climber.style, 1);
    EXPECT_FALSE(result.won);
    EXPECT_GE(result.wave, climber.least);
    EXPECT_LE(result.wave, climber.most);
    EXPECT_LT(result.seconds, 10 * 60) << "as long as somebody has for it";
}
INSTANTIATE_TEST_SUITE_P(Players, HundredWaves,
                         ::testing::Values(Climber{"watches", players::only_watches, 15, 35},
                                           Climber{"clumsy", players::clumsy, 15, 50},
                                           Climber{"beginner", players::beginner, 35, 60},
                                           Climber{"good", players::good, 55, 80},
                                           Climber{"team", players::good, 45, 80, 4}),
                         [](const auto& climber) { return climber.param.name; });

// Whose heroes have grown as far as they can.
TEST(TheLastWave, IsBeatenByGrownHeroes) {
    LevelTrial level = Abyss();
    level.hero_level = level.hero_quality = 99;
    ScriptedPlayer::Style patient = players::good;
    patient.skips = 0;
    ExpectPlayers(level, {{"abyss_won", patient, 1, 1}}, 15 * 60, 1);
}

}  // namespace
}  // namespace game
