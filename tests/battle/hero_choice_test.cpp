#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <gtest/gtest.h>
#include <ostream>

#include "config/managers/battles/plain_player.h"
#include "config/records/heroes.h"
#include "engine/core/log.h"
#include "tests/battle/level_trial.h"
#include "tests/battle/prologue_level.h"

// Whether it matters whom a player takes, and whether he always has something to do. What else there is to
// know of each level, as its players and how long they are idle:
//
//     MEASURE_LEVELS=20 build/dev/test_battle --gtest_filter=*HeroChoice*
namespace game {
namespace {

double FeltFromNear(const HeroDataVO& hero) {
    return (hero.attack_type & 1) == 0 ? 1 : 0.3;
}
double FeltFromAfar(const HeroDataVO& hero) {
    return (hero.attack_type & 1) != 0 ? 1 : 0.3;
}

#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
constexpr bool is_slow = true;  // and so many battles of one kind tell nothing new
#else
constexpr bool is_slow = false;
#endif

// A level as players meet it, with heroes who have grown as theirs have by then.
struct ChosenLevel {
    const char* name;
    GameMode mode;
    int32_t battle_level;
    int32_t hero_level = 0, hero_quality = 0;
    double (*hurts)(const HeroDataVO& hero) = nullptr;  // what its page says
    bool has_gates = false;  // of which robots guard three; elsewhere one shares the field

    friend void PrintTo(const ChosenLevel& level, std::ostream* out) { *out << level.name; }

    LevelTrial Trial() const {
        LevelTrial trial{.mode = mode,
                         .battle_level = battle_level,
                         .heroes = PrologueLevel::FirstHeroes(),
                         .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11},
                         .hero_level = hero_level,
                         .hero_quality = hero_quality};
        if (mode == GameMode::single_prologue) trial.pads = {1, 2, 0, 3, 4, 5, 6, 7};
        const bool is_first = mode == GameMode::single_prologue && battle_level == 1;
        if (!is_first) trial.heroes.insert(trial.heroes.end(), {600200, 602300});
        // Those of the second chapter have met more.
        if (mode == GameMode::gve && battle_level >= 7)
            trial.heroes.insert(trial.heroes.end(), {604200, 604600, 603200, 602700, 601700, 602100});
        if (mode == GameMode::gve) trial.robots = {shared_field_robot};
        if (has_gates) {
            trial.pads = {1, 0, 3, 2, 5, 4};
            trial.robots = {1, 2, 3};
        }
        return trial;
    }
};

int32_t WinsOf(LevelTrial level, int32_t health, const ScriptedPlayer::Style& style, int32_t battles) {
    level.health = health;
    int32_t wins = 0;
    for (int32_t seed = 1; seed <= battles; ++seed) wins += level.Play(style, seed).won ? 1 : 0;
    return wins;
}

// The enemies' health, in percent, at which he wins every other battle.
int32_t HeldHealth(const LevelTrial& level, const ScriptedPlayer::Style& style, int32_t battles) {
    constexpr int steps = 6;
    double low = 50, high = 800;
    for (int step = 0; step < steps; ++step) {
        const double middle = std::sqrt(low * high);
        const bool holds = 2 * WinsOf(level, static_cast<int32_t>(middle), style, battles) >= battles;
        (holds ? low : high) = middle;
    }
    return static_cast<int32_t>(std::sqrt(low * high));
}

void TellHowItGoes(const ChosenLevel& level, int32_t battles) {
    const struct {
        const char* who;
        ScriptedPlayer::Style style;
    } players[] = {{"careful", players::good},
                   {"beginner", players::beginner},
                   {"slow", players::slow},
                   {"clumsy", players::clumsy},
                   {"never merges", players::never_merges}};
    for (const auto& player : players) {
        int32_t wins = 0, seconds = 0;
        double idle = 0;
        for (int32_t seed = 1; seed <= battles; ++seed) {
            const LevelTrial::Result result = level.Trial().Play(player.style, seed);
            wins += result.won ? 1 : 0;
            seconds += result.seconds;
            idle += result.idle_seconds;
        }
        std::printf("%s, %s: %d of %d won, %d s, idle %.0f s\n", level.name, player.who, wins, battles,
                    seconds / battles, idle / battles);
    }
}

class HeroChoice : public ::testing::TestWithParam<ChosenLevel> {
  protected:
    const engine::LogCapture log_;
};

TEST_P(HeroChoice, IsWorthAThirdMoreHealthAndNobodyWaits) {
    const LevelTrial level = GetParam().Trial();
    const char* measured = std::getenv("MEASURE_LEVELS");
    const int32_t battles = measured ? std::max(std::atoi(measured), 1) : 16;
    if (measured) TellHowItGoes(GetParam(), battles);

    double seconds = 0, idle = 0;
    for (int32_t seed = 1; seed <= 3; ++seed) {
        const LevelTrial::Result careful = level.Play(players::good, seed);
        seconds += careful.seconds;
        idle += careful.idle_seconds;
    }
    EXPECT_LT(idle, seconds / 3);
    if (!GetParam().hurts || is_slow) return;
    ScriptedPlayer::Style anybody = players::good, right = players::good;
    anybody.sees_strength = 0;
    right.hurts = GetParam().hurts;
    const int32_t held = HeldHealth(level, anybody, battles);
    const int32_t held_by_right = HeldHealth(level, right, battles);
    EXPECT_GE(3 * held_by_right, 4 * held);
    if (measured)
        std::printf("%s: any heroes hold %d %%, the right ones %d %%\n", GetParam().name, held,
                    held_by_right);
}

INSTANTIATE_TEST_SUITE_P(
    Levels, HeroChoice,
    ::testing::Values(ChosenLevel{"prologue_1", GameMode::single_prologue, 1},
                      ChosenLevel{"prologue_2", GameMode::single_prologue, 2, 0, 0, FeltFromNear},
                      ChosenLevel{"coop_1", GameMode::gve, 3, 7},
                      ChosenLevel{"coop_2", GameMode::gve, 4, 9, 0, nullptr, true},
                      ChosenLevel{"coop_3", GameMode::gve, 5, 9, 0, FeltFromAfar},
                      ChosenLevel{"coop_4", GameMode::gve, 6, 12, 1, nullptr, true},
                      ChosenLevel{"coop_5", GameMode::gve, 7, 12, 1, FeltFromNear},
                      ChosenLevel{"coop_6", GameMode::gve, 8, 14, 1, FeltFromAfar},
                      ChosenLevel{"coop_7", GameMode::gve, 9, 16, 1, FeltFromNear, true},
                      ChosenLevel{"coop_8", GameMode::gve, 10, 18, 1, FeltFromAfar, true}),
    [](const auto& level) { return level.param.name; });

}  // namespace
}  // namespace game
