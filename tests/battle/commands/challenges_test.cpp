#include <gmock/gmock.h>

#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

class Challenges : public ::testing::Test {
    const PrologueTables tables{};
};

TEST_F(Challenges, GrowAndWait) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Play(20);
    EXPECT_EQ(battle.Do([] { return Shop().Chanllenge(1, 0); }), 0);  // too early
    battle.Play(10);
    battle.Do([&] {
        for (const int32_t unknown : {-1, 1, 2147483647}) EXPECT_EQ(Shop().Chanllenge(1, unknown), 0);
        EXPECT_EQ(Shop().Chanllenge(3, 0), 0);
        EXPECT_EQ(Shop().Chanllenge(1, 0), 1);
        EXPECT_EQ(player.gold(), 80);
        EXPECT_EQ(Shop().Chanllenge(1, 0), 0);
    });
    battle.Play(30);
    battle.Do([&] {
        player.SetGold(19);
        EXPECT_EQ(Shop().Chanllenge(1, 0), 0);
        player.SetGold(20);
        EXPECT_EQ(Shop().Chanllenge(1, 0), 1);
        EXPECT_EQ(player.challengeLevels[0], (ChallengeLevel{2, battle.Frame()}));
    });
}

TEST_F(Challenges, GoldTowersAreThoseOfTheTable) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop().BuyGoldTower(1, 1), 0);
        EXPECT_EQ(Shop().BuyGoldTower(1, -1), 0);
        EXPECT_EQ(player.gold_tower_level, -1);
        EXPECT_EQ(Shop().BuyGoldTower(1, 0), 1);
        EXPECT_EQ(player.gold_tower_level, 0);
        EXPECT_EQ(player.gold(), 75);
    });
}

}  // namespace
}  // namespace game
