#include "battle/modes/hykes_instance.h"

#include <gmock/gmock.h>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_events.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "tests/battle/test_battle.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using Kind = HykesInGameInstance::Kind;

TEST(HykesInstance, IsAsStrongAsTheBoardSays) {
    const TestTable<HykesConfigManager, HykesConfigVO> perks{"hykes_config", R"({"hykes_config": {
        "1": {"number": [3, 6, 9], "buff_id": [11, 12, 13]},
        "2": {"number": [1, 2], "buff_id": [21, 22], "args": [1, 2]}}})"};
    TestBattle battle({.mode = GameMode::train, .battle_level = 3, .spawns = {}});
    battle.Play(1);
    battle.Do([] {
        HykesInGameInstance enemies(Kind::Enemy, 1, 1);
        const auto buff_with = [&](int32_t count) {
            EVENT_DEFINE::UPDATE_ENEMY_COUNT.Raise(count, 99);
            enemies.CheckUpdate();
            return enemies.GetBuffId();
        };
        EXPECT_EQ(enemies.GetBuffId(), -1);
        EXPECT_EQ(buff_with(7), 12);
        EXPECT_EQ(buff_with(2), -1);
        EXPECT_EQ(buff_with(10), 13);

        HykesInGameInstance styles(Kind::HeroStyle, 1, 2);
        EXPECT_EQ(styles.GetBuffId(), -1);
        InGameShopManager::DoMakeHero(1, 600100, 0, 0, 0, 0);  // of style 2
        EXPECT_EQ(styles.GetBuffId(), -1);                     // not before the next tick
        styles.CheckUpdate();
        EXPECT_EQ(styles.GetBuffId(), 21);
    });
}

// Other clients take none either.
TEST(HykesInstance, APlayersPerkTakesNoId) {
    const TestTable<HykesConfigManager, HykesConfigVO> perks{"hykes_config", R"({"hykes_config": {
        "1": {"hykes_type": 8, "number": [1, 3], "buff_id": [11, 12]}}})"};
    TestBattle battle({.mode = GameMode::train, .battle_level = 3});
    battle.Play(1);
    battle.Do([] {
        const auto ids = tolvi::LazyStateMachineGuidUtils::CurrentTypeSave();
        EXPECT_EQ(HykesInGameManager::Instance().TrainChooseHykes(1, 1), Refusal::none);
        EXPECT_EQ(tolvi::LazyStateMachineGuidUtils::CurrentTypeSave(), ids);
    });
}

// In a real one: every 20th kill pays, and the player sees how far he has come, and what it has brought.
TEST(HykesInstance, KillsAreCounted) {
    TestBattle battle({.mode = GameMode::train, .battle_level = 3});
    battle.Play(1);
    const auto state = [&](int32_t kills) {
        return battle.Do([&] {
            PlayerInGameVO& player = *PlayerInGameManager::GetPlayer(1);
            for (int32_t kill = 0; kill < kills; ++kill) player.trigger_dispatch.DoHeroOnKillEnemy(1, 0, 2);
            engine::Fixed count;
            TriggerGameManager::TryGetMemoryStorage(1, player.GetHykesTriggerSmid(7), 107, count);
            return std::pair(count.ToInt(), player.gold().ToInt());
        });
    };
    std::vector<int32_t> told;
    battle.Do([&] {
        EVENT_DEFINE::ADDITIONAL_INTEREST_GOLD.Listen(
            engine::Callback<void(int32_t, int32_t)>([&](int32_t, int32_t gold) { told.push_back(gold); }));
        HykesInGameManager::Instance().TrainChooseHykes(1, 7);
    });
    const int32_t gold = state(0).second;
    EXPECT_EQ(state(19), std::pair(19, gold));
    EXPECT_EQ(state(1), std::pair(0, gold + 10));
    EXPECT_EQ(state(3), std::pair(3, gold + 10));
    battle.Play(1);
    EXPECT_THAT(told, ::testing::ElementsAre(10));
}

}  // namespace
}  // namespace game
