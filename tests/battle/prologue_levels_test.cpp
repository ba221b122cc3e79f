#include <algorithm>
#include <gtest/gtest.h>
#include <initializer_list>
#include <memory>
#include <vector>

#include "battle/commands/challenges.h"
#include "battle/commands/equipment/equipment_purchase.h"
#include "battle/commands/soul_shop.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/log.h"
#include "tests/battle/prologue_level.h"
#include "tests/battle/scripted_player.h"

namespace game {
namespace {

constexpr int32_t longest = 30 * 60 * 10;  // frames
constexpr int battles = 5;                 // of each kind of player

struct Kind {
    const char* name;
    ScriptedPlayer::Style style;
    int least_wins, most_wins;
};

constexpr ScriptedPlayer::Style good{.slowness = 0.8, .swaps = true};
constexpr ScriptedPlayer::Style beginner{.slowness = 1.6,
                                         .sees_merge = 0.7,
                                         .sees_pad = 0.4,
                                         .sees_strength = 0.5,
                                         .pause_after = 8,
                                         .pause = 12,
                                         .first_action = 10,
                                         .sold_heroes = 1};
constexpr ScriptedPlayer::Style never_merges{
    .slowness = 1.2, .sees_strength = 0.7, .first_action = 8, .merges = false};
constexpr ScriptedPlayer::Style places_two_and_watches{.most_actions = 6};

void ExpectWins(int32_t level, const std::vector<int32_t>& heroes, std::initializer_list<Kind> kinds) {
    const engine::LogCapture log;
    for (const Kind& kind : kinds) {
        int wins = 0;
        int32_t frames = 0;
        for (int32_t seed = 1; seed <= battles; ++seed) {
            ScriptedPlayer player(kind.style, seed, {1, 2, 0, 3, 4, 5, 6, 7});
            PrologueLevel battle(level, heroes, seed);
            while (battle.Ended() == PrologueLevel::End::NotYet && battle.Frame() < longest) {
                player.Act(battle);
                battle.Play(15);
            }
            EXPECT_NE(battle.Ended(), PrologueLevel::End::NotYet) << kind.name << ", level " << level;
            wins += battle.Ended() == PrologueLevel::End::Won ? 1 : 0;
            frames += battle.Frame();
        }
        EXPECT_GE(wins, kind.least_wins) << kind.name << ", level " << level;
        EXPECT_LE(wins, kind.most_wins) << kind.name << ", level " << level;
        EXPECT_LT(frames / battles, 6 * 60 * 30) << kind.name << ", level " << level;
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

TEST(PrologueLevels, AreWonByWhoMergesHeroes) {
    std::vector<int32_t> heroes = PrologueLevel::FirstHeroes();
    ExpectWins(1, heroes,
               {{"good", good, 5, 5},
                {"a beginner", beginner, 5, 5},
                {"never merges", never_merges, 0, 0},
                {"places two heroes and watches", places_two_and_watches, 0, 0}});
    // What the letters and the first victory have brought.
    heroes.insert(heroes.end(), {600200, 602300});
    ExpectWins(2, heroes,
               {{"good", good, 5, 5},
                {"a beginner", beginner, 4, 5},
                {"never merges", never_merges, 0, 0},
                {"places two heroes and watches", places_two_and_watches, 0, 0}});
}

// Screens and tests of later features use the second one, since it has everything.
TEST(PrologueLevels, SecondOneHasPerksShopsAndChallenges) {
    const engine::LogCapture log;
    PrologueLevel battle(2, PrologueLevel::FirstHeroes());
    const auto paid = std::make_shared<engine::Fixed>();  // for damage
    battle.Do([&] {
        EVENT_DEFINE::GOLD_HURT_RANK.Listen(engine::Callback<void(engine::BigInt, engine::Fixed, int32_t)>(
            [paid](engine::BigInt, engine::Fixed gold, int32_t) { *paid += gold; }));
    });
    battle.Play(1);
    for (int32_t pad = 0; pad < 8; ++pad) battle.Place(PrologueLevel::FirstHeroes()[0], pad, 4);
    battle.Play(1800);  // until all may be challenged
    battle.Do([] {
        using namespace InGameShopManager;
        PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
        player.SetGold(1000);
        player.SetSoul(1000);
        EXPECT_EQ(Chanllenge(1, 1), Refusal::not_on_offer);
        for (const int32_t type : {0, 2, 3}) EXPECT_EQ(Chanllenge(1, type), Refusal::none) << type;
        for (const int32_t box : {1, 2, 3}) EXPECT_EQ(BuyRandomEquipmentBox(1, box), Refusal::none) << box;
        EXPECT_EQ(player.equipment_backpack.Count(), 3);
        for (const int32_t tower : {0, 1, 2, 3}) EXPECT_EQ(BuyGoldTower(1, tower), Refusal::none) << tower;
        EXPECT_EQ(SoulShopLevelUP(1), Refusal::none);
        player.SetSoul(0);
    });
    battle.Play(600);
    battle.Do(
        [] { EXPECT_GE(PlayerInGameManager::GetPlayer(1)->soul(), 5 * 15) << "of those who were paid for"; });
    int32_t perks = 0;
    while (battle.Ended() == PrologueLevel::End::NotYet && battle.Frame() < longest) {
        perks = std::max(perks, battle.Do([] { return HykesInGameManager::Instance().HykesCount(1); }));
        battle.Play(30);
    }
    EXPECT_EQ(battle.Ended(), PrologueLevel::End::Won);
    EXPECT_EQ(perks, 2);
    EXPECT_EQ(*paid, 80);
    for (const auto& line : log.Lines()) EXPECT_NE(line.level, engine::LogLevel::Error) << line.message;
}

}  // namespace
}  // namespace game
