#include <algorithm>
#include <gtest/gtest.h>

#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/battle/level_trial.h"

namespace game {
namespace {

// A mode and its level, fought alone with the same heroes.
struct TriedLevel {
    const char* name;
    GameMode mode;
    int32_t battle_level;
    int32_t most_minutes;
    int32_t least_of_beginner = 4, most_of_clumsy = 4;  // wins
    int32_t hero_level = 0, hero_quality = 0;           // of who gets there

    friend void PrintTo(const TriedLevel& level, std::ostream* out) { *out << level.name; }
};

class Levels : public ::testing::TestWithParam<TriedLevel> {};

TEST_P(Levels, AreWonByWhoMergesHeroes) {
    const TriedLevel& tried = GetParam();
    const LevelTrial level{.mode = tried.mode,
                           .battle_level = tried.battle_level,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11},
                           .hero_level = tried.hero_level,
                           .hero_quality = tried.hero_quality};
    ExpectPlayers(level,
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, tried.least_of_beginner, 5},
                   {"clumsy", players::clumsy, 0, tried.most_of_clumsy},
                   {"never merges", players::never_merges, 0, 0},
                   {"only watches", players::only_watches, 0, 1}},
                  tried.most_minutes * 60);
}

// Where the player leads monsters, heroes defend the cities.
LevelTrial CitiesOf(int32_t battle_level) {
    return {.mode = GameMode::jskp,
            .battle_level = battle_level,
            .heroes = {604100, 603600, 604300, 603500, 602800, 602900, 602000, 604000, 601900, 602600},
            .pads = {1, 0, 2},
            .monsters = {"rat", "wolf", "skeleton", "ghost", "boar", "troll"}};
}
TEST(Levels, CitiesFallToWhoGrows) {
    ExpectPlayers(CitiesOf(1),
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, 4, 5},
                   {"clumsy", players::clumsy, 0, 4},
                   {"never grows", players::never_merges, 0, 0},
                   {"only watches", players::only_watches, 0, 0}},
                  10 * 60);
}
TEST(Levels, AFortressWithTwoGatesFallsToWhoGrows) {
    LevelTrial level = CitiesOf(2);
    level.pads = {0, 1};
    level.monsters.pop_back();
    ExpectPlayers(level,
                  {{"beginner", players::beginner, 2, 3}, {"never grows", players::never_merges, 0, 0}},
                  10 * 60, 3);
}

// It ends when the player has seen enough of it, and nobody loses.
TEST(Levels, ALessonIsFinishedByEverybody) {
    const LevelTrial level{.mode = GameMode::tutorial,
                           .battle_level = 1,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 5, 8, 4, 6}};
    ExpectPlayers(level,
                  {{"beginner", players::beginner, 3, 3}, {"never merges", players::never_merges, 3, 3}},
                  6 * 60, 3);
}

INSTANTIATE_TEST_SUITE_P(Modes, Levels,
                         ::testing::Values(TriedLevel{"gve", GameMode::gve, 3, 9},
                                           TriedLevel{"gve_beasts", GameMode::gve, 5, 9, 3, 4, 9},
                                           TriedLevel{"gve_goblins", GameMode::gve, 7, 9, 4, 4, 12, 1},
                                           TriedLevel{"mgve", GameMode::mgve, 1, 9},
                                           TriedLevel{"endless", GameMode::endless, 901, 10},
                                           TriedLevel{"bsyz", GameMode::bsyz, 1, 10}),
                         [](const auto& level) { return level.param.name; });

// Besiegers come from two sides, and at last from four: then it takes a good player, or several.
LevelTrial SiegeOf(int32_t battle_level) {
    return {.mode = GameMode::bsyz,
            .battle_level = battle_level,
            .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
            .pads = {0, 1, 2, 3, 4, 5, 6, 7}};
}
TEST(Levels, ASiegeFromTwoSidesIsWonByWhoMergesHeroes) {
    ExpectPlayers(SiegeOf(2),
                  {{"good", players::good, 3, 3},
                   {"clumsy", players::clumsy, 0, 1},
                   {"never merges", players::never_merges, 0, 0}},
                  10 * 60, 3);
}
TEST(Levels, ASiegeFromAllSidesIsHard) {
    ExpectPlayers(SiegeOf(3),
                  {{"good", players::good, 1, 3},
                   {"beginner", players::beginner, 0, 0},
                   {"never merges", players::never_merges, 0, 0}},
                  10 * 60, 3);
}

// Souls go to whoever fells besiegers, yet who stands behind the others can go on drawing heroes.
TEST(Levels, NobodyUnderSiegeWaitsLongForSouls) {
    LevelTrial level = SiegeOf(1);
    level.pads = {0, 1, 2, 7, 9, 3, 5, 8, 10, 11};  // of the first player at the crystal
    level.own_pads = 5;
    level.players = 2;
    constexpr int32_t last_wave = 10;
    int32_t waits = 0, longest = 0;  // half seconds
    level.watch = [&] {
        waits = PlayerInGameManager::GetPlayer(1)->HasEnoughRes() ? 0 : waits + 1;
        longest = std::max(longest, waits);
        return BaseGameDataInBattleManager::Of(GameMode::bsyz)->current_wave() < last_wave;
    };
    level.Play(players::good, 1);
    EXPECT_LE(longest, 60 * 2);
}

// They are for everybody, by himself or with friends. Whoever wins has earned the last reward for waves.
TEST(Levels, BossesOfTheWeekAreBeaten) {
    for (const int32_t boss : {2, 3}) {
        for (const int32_t players : {1, 2, 4}) {
            const LevelTrial level{
                .mode = GameMode::mgve,
                .battle_level = boss,
                .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                .pads = {1,  0,  3,  2,  5,  4,  7,  6,  9,  8,  11, 10,
                         12, 13, 14, 15, 16, 17, 19, 18, 21, 20, 23, 22},
                .players = players,
                .own_pads = 6};
            ExpectPlayers(
                level, {{"beginner", players::beginner, 2, 3}, {"never merges", players::never_merges, 0, 0}},
                9 * 60, 3);
            const LevelTrial::Result won = level.Play(players::good, 1);
            const auto& rewards = MGveLevelCampaignConfigManager::Instance();
            EXPECT_TRUE(won.won);
            EXPECT_GE(won.wave, rewards.GetWaveReward(rewards.GetWaveRewards().Count() - 1)->wave);
        }
    }
}

// Each guards a gate, and all have lost when one of them can't.
const LevelTrial four_gates{
    .mode = GameMode::gve,
    .battle_level = 4,
    .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
    .pads = {1, 0, 3, 2, 5, 4},
    .robots = {1, 2, 3}};

TEST(LevelsWithRobots, AreWonTogether) {
    ExpectPlayers(four_gates, {{"beginner", players::beginner, 3, 3}}, 9 * 60, 3);
}
TEST(LevelsWithRobots, AreLostWithWhoeverNeverMerges) {
    ExpectPlayers(four_gates, {{"never merges", players::never_merges, 0, 1}}, 9 * 60, 5);
}

// Where all share one field, a robot is as good a mate as somebody slow, and neither holds it alone.
TEST(LevelsWithRobots, WhoSharesAFieldHelpsToHoldIt) {
    LevelTrial level{.mode = GameMode::gve,
                     .battle_level = 3,
                     .heroes = four_gates.heroes,
                     .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11},
                     .robots = {shared_field_robot},
                     .hero_level = 7};
    ExpectPlayers(level,
                  {{"slow", players::slow, 2, 4},
                   {"never merges", players::never_merges, 0, 1},
                   {"sleeps", {.most_actions = 0}, 0, 0}},
                  9 * 60, 4);
    level.robots.clear();
    level.players = 2;
    ExpectPlayers(level, {{"two slow ones", players::slow, 2, 4}}, 9 * 60, 4);
}

// The dead are slower than others, and harder.
TEST(LevelsWithRobots, TheDeadAreBeaten) {
    LevelTrial level = four_gates;
    level.battle_level = 6;
    level.hero_level = 12;
    level.hero_quality = 1;
    ExpectPlayers(level, {{"beginner", players::beginner, 1, 1}}, 9 * 60, 1);
}
// One way to the castle belongs to the player, the other one to a robot, and slower robots defend the other
// castle.
// Each raider has a ring of his own, and helps his neighbours.
TEST(LevelsWithRobots, ACrystalIsDefendedByAll) {
    LevelTrial level = four_gates;
    level.mode = GameMode::raid;
    level.battle_level = 1010;
    ExpectPlayers(level,
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, 3, 5},
                   {"sleeps", {.most_actions = 0}, 0, 1}},
                  4 * 60);
}

TEST(LevelsWithRobots, TeamsFightEachOther) {
    const LevelTrial level{.mode = GameMode::pvp_nvn,
                           .battle_level = 21,
                           .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                           .pads = {1, 2, 0, 3, 4, 6, 5, 7},
                           .robots = {2, 2, 2}};
    ExpectPlayers(level,
                  {{"good", players::good, 14, 20},
                   {"beginner", players::beginner, 1, 12},
                   {"clumsy", players::clumsy, 0, 6},
                   {"never merges", players::never_merges, 0, 8},
                   {"only watches", players::only_watches, 0, 2}},
                  4 * 60, 20);
}

// The first robots are for beginners, later ones for those who know how it goes.
TEST(LevelsWithRobots, DuelsAreAMatchForEverybody) {
    LevelTrial level{.mode = GameMode::pvp_1v1,
                     .battle_level = 1,
                     .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                     .pads = {1, 2, 0, 3, 4, 6, 5, 7},
                     .robots = {1}};
    ExpectPlayers(level, {{"good", players::good, 9, 10}, {"beginner", players::beginner, 7, 10}}, 4 * 60,
                  10);
    level.robots = {3};
    ExpectPlayers(level, {{"good", players::good, 3, 7}, {"beginner", players::beginner, 0, 2}}, 4 * 60, 10);
}

// Whoever is new wins about half of his first ten duels: the next robot is better after a victory, and worse
// after a defeat.
TEST(LevelsWithRobots, BeginnersWinEveryOtherDuel) {
    constexpr int32_t beginners = 3, duels = 10;
    LevelTrial level{.mode = GameMode::pvp_1v1,
                     .battle_level = 1,
                     .heroes = {603600, 604100, 604300, 604000, 602800, 602900, 603500, 602000, 601900},
                     .pads = {1, 2, 0, 3, 4, 6, 5, 7}};
    int32_t wins = 0;
    for (int32_t beginner = 0; beginner < beginners; ++beginner) {
        int32_t robot = 1;
        for (int32_t duel = 0; duel < duels; ++duel) {
            level.robots = {robot};
            const bool is_won = level.Play(players::beginner, 100 * beginner + duel + 1).won;
            robot = NextRobotLevel(robot, is_won);
            wins += is_won ? 1 : 0;
        }
    }
    EXPECT_GE(wins, beginners * duels * 4 / 10);
    EXPECT_LE(wins, beginners * duels * 65 / 100);
}

}  // namespace
}  // namespace game
