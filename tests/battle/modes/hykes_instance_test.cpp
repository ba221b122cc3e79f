#include "battle/modes/hykes_instance.h"

#include <gtest/gtest.h>

#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_events.h"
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

}  // namespace
}  // namespace game
