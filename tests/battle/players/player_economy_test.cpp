/*
 * Follows a player's gold and souls through bounds, timed payments, the buying of population and
 * the rewards of kills. The expected sums are worked out from the shared prologue tables, so a
 * change there shifts the numbers here. Kills are reported straight to EnemyDead rather than
 * fought out, and what the listeners gathered is read after a frame has been played.
 */
#include <gmock/gmock.h>

#include "battle/combat/effect_events.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/commands/kill_rewards.h"
#include "battle/players/player_events.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using engine::Fixed;
using ::testing::ElementsAre;

class PlayerEconomy : public ::testing::Test {
  protected:
    const PrologueTables tables{};
};

TEST_F(PlayerEconomy, GoldHasBoundsAndSoulsAreWhole) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    EXPECT_EQ(player.gold(), 100);
    EXPECT_EQ(player.soul(), 500);
    battle.Do([&] {
        player.AddRes(BattleCurrencyType::gold, Fixed::Of("2.75"));
        player.AddRes(BattleCurrencyType::soul, Fixed::Of("2.75"));
        player.AddRes(BattleCurrencyType::wood, 5);
        EXPECT_EQ(player.gold(), Fixed::Of("102.75"));
        EXPECT_EQ(player.soul(), 502);
        player.max_gold = 150;
        player.SetGold(200);
        EXPECT_EQ(player.gold(), 150);
        // The counter takes the full rise, not what the bound leaves: SetGold(200) adds 200 -
        // 102.75 = 97.25, though the player keeps 150.
        EXPECT_EQ(player.additional_interest_gold, 100 + Fixed::Of("2.75") + Fixed::Of("97.25"));
        EXPECT_FALSE(player.Pay(static_cast<int32_t>(BattleCurrencyType::wood), 0));
        EXPECT_FALSE(player.Pay(static_cast<int32_t>(BattleCurrencyType::gold), 151));
        EXPECT_EQ(player.gold(), 150);
    });
}

// Neither below nor above that of the other modes.
TEST_F(PlayerEconomy, MgveHasItsOwnBoundFromTheStart) {
    constexpr std::string_view level = R"({"level_info": {
        "1": {"map_key": "m1", "spawns_path": "t1", "gold": 100, "population_shop": [{"exp": 9}]}}})";
    const TestTable<MgveBattleConfigManager, MgveBattleConfigVO> mgve("mgve_battle_config", level);
    // The level gives 100 gold. A bound of 50 cuts it to 50 and one of 100 leaves it whole; the 70
    // of the other entry lies between them and must show in neither case.
    for (const int32_t most : {50, 100}) {
        const std::string bounds = engine::Concat(R"({"system": [{"index": 10106, "intvalue": )", most,
                                                  R"(}, {"index": 10105, "intvalue": 70},
            {"index": 10219}, {"index": 10164}, {"index": 10165}]})");
        const TestTable<SystemConfigManager, SystemConfigVO> settings("system_config", bounds);
        const TestBattle battle({.mode = GameMode::mgve});
        battle.Do([&] { EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->gold(), most); });
    }
}

// Every 301 frames; and for the second payment the first one's time counts.
TEST_F(PlayerEconomy, PaysOnTime) {
    PrologueBattle battle;
    std::vector<int32_t> pay_frames, soul_frames;
    const PlayerInGameVO& player = battle.Player();
    Fixed gold = player.gold(), soul = player.soul();
    // 1201 frames take in the payment at 1200 and stop short of the fourth souls, due at 1204.
    for (int32_t frame = 1; frame <= 1201; ++frame) {
        battle.Play(1);
        if (player.gold() != gold) pay_frames.push_back(frame);
        if (player.soul() != soul) soul_frames.push_back(frame);
        gold = player.gold();
        soul = player.soul();
    }
    // The second payment follows the first by one frame, and the third comes at 1200, the time
    // listed with the second; its own 0 does not bring it forward. Together that is 100 + 1 + 10 +
    // 100 = 211.
    EXPECT_THAT(pay_frames, ElementsAre(600, 601, 1200));
    EXPECT_EQ(gold, 211);
    EXPECT_THAT(soul_frames, ElementsAre(301, 602, 903));
    EXPECT_EQ(soul, 500 + 3 * 4);
}

TEST_F(PlayerEconomy, PopulationGrowsOneLevelAtATime) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.GiveBuff(TriggerBuffType::population_level_up_discount, 20);
    battle.Do([&] {
        player.population_rebate_gold = 30;
        // The price of 100 less the discount of 20 and the rebate of 30 is 50, for each of the two
        // purchases. Each brings 4 experience: the first leaves 4 of the 6 needed, the second
        // makes 8, which is level 1 with 2 left over.
        EXPECT_EQ(Shop::LevelUpPopulation(1), Refusal::none);
        EXPECT_EQ(player.gold(), 50);
        EXPECT_EQ(player.population_level(), 0);
        EXPECT_EQ(Shop::LevelUpPopulation(1), Refusal::none);
        EXPECT_EQ(player.gold(), 0);
        EXPECT_EQ(player.population_level(), 1);
        EXPECT_EQ(player.current_pop_exp, 2);
        EXPECT_EQ(player.population_limit, 9);
        player.SetGold(1000);
        EXPECT_EQ(Shop::LevelUpPopulation(1), Refusal::highest_level);  // the highest
        EXPECT_EQ(player.gold(), 1000);
    });
    // A buff raises the limit two frames after it has come.
    battle.GiveBuff(TriggerBuffType::population_max_limit_up, 3);
    battle.Play(2);
    EXPECT_EQ(player.population_limit, 12);
    EXPECT_EQ(player.population, 12);
}

TEST_F(PlayerEconomy, GoldTowerPaysAfterItsKills) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    const auto kill = [&](int32_t owner, int32_t type = EnemyType::NORMAL, bool is_clone = false) {
        battle.Do([&] {
            Shop::EnemyDead({.attacker_session_id = 1,
                             .enemy_owner_session_id = owner,
                             .enemy_config_id = "e1",
                             .enemy_type = type,
                             .is_clone_enemy = is_clone,
                             .coin = 10,
                             .soul = 2});
        });
    };
    player.gold_tower_level = 0;
    player.killed_monsters_number = 2;
    std::vector<Fixed> told;
    battle.Do([&] {
        EVENT_DEFINE::RESOURCE_TIPS_INFO.Listen(engine::Callback<void(Fixed, engine::FixedVec3)>(
            [&](Fixed gold, engine::FixedVec3) { told.push_back(gold); }));
    });
    // The tower raises 10 coins by half to 15. The second kill uses up the count of 2, so the
    // tower adds its 10 and its level falls back to -1.
    kill(1);
    EXPECT_EQ(player.gold(), 115);
    kill(1);
    EXPECT_EQ(player.gold(), 115 + 15 + 10);
    EXPECT_EQ(player.gold_tower_level, -1);
    // A clone brings its 2 souls but no gold: three kills make 506 souls, while gold stays at 140.
    kill(1, EnemyType::NORMAL, true);
    EXPECT_EQ(player.gold(), 140);
    EXPECT_EQ(player.soul(), 506);
    kill(7);  // nobody's
    EXPECT_EQ(player.soul(), 506);
    battle.Play(1);
    // The tips tell of the two kills that paid; the tower's own 10 is not among them.
    EXPECT_THAT(told, ElementsAre(15, 15));
}

TEST_F(PlayerEconomy, CoinsFlyOnlyForKillsThatPay) {
    PrologueBattle battle;
    std::vector<int32_t> flown;
    battle.Do([&] {
        EVENT_DEFINE::EFFECT_SOLDIER_SELF.Listen(engine::Callback<void(std::string, int32_t, Fixed)>(
            [&](const std::string&, int32_t enemy, Fixed) { flown.push_back(enemy); }));
        // The coin doubles as the enemy's id, so the event shows which of the two kills sent it.
        for (const int32_t coin : {0, 10}) {
            Shop::EnemyDead(
                {.attacker_session_id = 1, .enemy_owner_session_id = 1, .enemy_smid = coin, .coin = coin});
        }
    });
    battle.Play(1);
    EXPECT_THAT(flown, ElementsAre(10));
}

TEST_F(PlayerEconomy, OwnersKeepMostOfWhatOthersKill) {
    PrologueBattle battle({.players = 2});
    battle.Do([&] {
        Shop::EnemyDead({.attacker_session_id = 1, .enemy_owner_session_id = 2, .coin = 10, .soul = 2});
    });
    // Of 10 coins the owner gets 8.5 and the killer 1.5, while both souls go to the killer.
    EXPECT_EQ(battle.Player(2).gold(), Fixed::Of("108.5"));
    EXPECT_EQ(battle.Player(1).gold(), Fixed::Of("101.5"));
    EXPECT_EQ(battle.Player(1).soul(), 502);
}

}  // namespace
}  // namespace game
