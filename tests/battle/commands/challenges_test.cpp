/*
 * Starts challenges and buys gold towers by calling Shop directly, and checks both the refusals
 * and what a success changes in the player's gold and levels.
 */
#include "battle/commands/challenges.h"

#include <gmock/gmock.h>

#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

// Holds the tables for the whole test, so they are there before its battle is made and after it is
// gone.
class Challenges : public ::testing::Test {
    const PrologueTables tables{};
};

TEST_F(Challenges, GrowAndWait) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Play(20);
    EXPECT_EQ(battle.Do([] { return Shop::Chanllenge(1, 0); }), Refusal::too_early);  // too early
    battle.Play(10);
    battle.Do([&] {
        for (const int32_t unknown : {-1, 1, 2147483647})
            EXPECT_EQ(Shop::Chanllenge(1, unknown), Refusal::not_on_offer);
        EXPECT_EQ(Shop::Chanllenge(3, 0), Refusal::no_such_player);
        EXPECT_EQ(Shop::Chanllenge(1, 0), Refusal::none);
        EXPECT_EQ(player.gold(), 80);
        EXPECT_EQ(Shop::Chanllenge(1, 0), Refusal::too_early);
    });
    battle.Play(30);
    battle.Do([&] {
        // One short of the price, so that 19 is refused and 20 is just enough.
        player.SetGold(19);
        EXPECT_EQ(Shop::Chanllenge(1, 0), Refusal::no_gold);
        player.SetGold(20);
        EXPECT_EQ(Shop::Chanllenge(1, 0), Refusal::none);
        // Only the two successes count towards the level, and the frame kept is that of the
        // latest, from which the next wait runs.
        EXPECT_EQ(player.challengeLevels[0], (ChallengeLevel{2, battle.Frame()}));
    });
}

TEST_F(Challenges, GoldTowersAreThoseOfTheTable) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop::BuyGoldTower(1, 1), Refusal::not_on_offer);
        EXPECT_EQ(Shop::BuyGoldTower(1, -1), Refusal::not_on_offer);
        EXPECT_EQ(player.gold_tower_level, -1);
        EXPECT_EQ(Shop::BuyGoldTower(1, 0), Refusal::none);
        EXPECT_EQ(player.gold_tower_level, 0);
        EXPECT_EQ(player.gold(), 75);
    });
}

}  // namespace
}  // namespace game
