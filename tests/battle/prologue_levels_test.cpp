#include <algorithm>
#include <gtest/gtest.h>
#include <memory>

#include "battle/commands/challenges.h"
#include "battle/commands/equipment/equipment_purchase.h"
#include "battle/commands/soul_shop.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "engine/core/log.h"
#include "tests/battle/level_trial.h"
#include "tests/battle/prologue_level.h"

namespace game {
namespace {

constexpr int32_t longest = 30 * 60 * 10;  // frames

TEST(PrologueLevels, FirstIsWonByAnybodyAndSecondByWhoMergesHeroes) {
    constexpr int32_t most_seconds = 6 * 60;
    LevelTrial level{.mode = GameMode::single_prologue,
                     .heroes = PrologueLevel::FirstHeroes(),
                     .pads = {1, 2, 0, 3, 4, 5, 6, 7}};
    ExpectPlayers(level,
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, 5, 5},
                   {"never merges", players::never_merges, 4, 5},  // nobody's first battle is lost
                   {"only watches", players::only_watches, 0, 0}},
                  most_seconds);
    // What the letters and the first victory have brought.
    level.heroes.insert(level.heroes.end(), {600200, 602300});
    level.battle_level = 2;
    ExpectPlayers(level,
                  {{"good", players::good, 5, 5},
                   {"beginner", players::beginner, 4, 5},
                   {"never merges", players::never_merges, 0, 0},
                   {"only watches", players::only_watches, 0, 0}},
                  most_seconds);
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
