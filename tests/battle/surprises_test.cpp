#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <string>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/loop/battle_game_event_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "tests/battle/level_trial.h"

// What may lie on the way in co-op (game_event_param), in a level of the sample content.
namespace game {
namespace {

using Enemies = std::map<std::string, int32_t>;  // an id for each kind

Enemies EnemiesNow() {
    Enemies found;
    for (const int32_t smid : GVESoldierSystem::Instance().GetAllSoilder()) {
        const auto* enemy = ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
        if (enemy) found.emplace(enemy->config->config_id, smid);
    }
    return found;
}
HpComponentData& HealthOf(int32_t smid) {
    return *ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(smid);
}

// Looks twice a second, before the first wave: `look` gets the number of half seconds since the event began.
void Watch(int32_t event, int32_t half_seconds, const std::function<void(int32_t, const Enemies&)>& look) {
    int32_t at = -2;  // all is there by then
    const LevelTrial level{.mode = GameMode::gve, .battle_level = 5, .heroes = {603600}, .watch = [&] {
                               if (++at < 0) return true;
                               if (at == 0) BattleGameEventManager::Instance().StartEvent(event, 1);
                               look(at, EnemiesNow());
                               return at < half_seconds;
                           }};
    level.Play({.most_actions = 0}, 1);
}

TEST(SurprisesOnTheWay, DoorsBringEnemiesUntilTheyBreak) {
    const struct {
        int32_t event;
        const char* thing;
        int32_t most_seconds;  // between two
    } cases[] = {{2, "virtual_enemy_door", 3}, {6, "virtual_enemy_tunnel", 6}};
    for (const auto& one : cases) {
        const int32_t broken = one.most_seconds * 2 + 4, end = broken + one.most_seconds * 2 + 4;
        Watch(one.event, end, [&](int32_t at, const Enemies& enemies) {
            if (at == broken) {
                ASSERT_TRUE(enemies.contains("stray")) << one.thing;
                HealthOf(enemies.at(one.thing)).hp = 0;
                HealthOf(enemies.at("stray")).hp = 0;
            }
            if (at == end) EXPECT_TRUE(enemies.empty()) << one.thing;
        });
    }
}

TEST(SurprisesOnTheWay, ASpringHealsOthersWhomHeroesReach) {
    constexpr int32_t little = 100, end = 8;
    engine::BigInt after_a_second;
    Watch(4, end, [&](int32_t at, const Enemies& enemies) {
        GVESoldierSystem& soldiers = GVESoldierSystem::Instance();
        if (at == 1) {
            const engine::Fixed dist = soldiers.FindData(enemies.at("virtual_enemy_heal"))->dist;
            const int32_t hurt = soldiers.SummonEnemyNode(1, "sleeper_2", 0, dist, true, -1, "empty");
            soldiers.FindData(hurt)->is_can_move = false;
            HealthOf(hurt).hp = little;
            for (const int32_t pad : {0, 1, 2, 3}) InGameShopManager::DoMakeHero(1, 603600, 0, 0, 0, pad);
        }
        if (at == end - 2) after_a_second = HealthOf(enemies.at("sleeper_2")).hp;
        if (at < end) return;
        const engine::BigInt more = HealthOf(enemies.at("sleeper_2")).hp - after_a_second;
        EXPECT_GT(more, 400);
        EXPECT_LE(more, 800) << "once a second, however many heroes reach him";
        EXPECT_LE(HealthOf(enemies.at("virtual_enemy_heal")).hp, 2000) << "but not itself";
    });
}

TEST(SurprisesOnTheWay, ASmithLeavesSmeltedEquipment) {
    constexpr int32_t end = 16;
    Watch(23, end, [&](int32_t at, const Enemies& enemies) {
        if (at == 1) {
            HealthOf(enemies.at("smith")).hp = 1;
            for (const int32_t pad : {0, 1, 2, 3}) InGameShopManager::DoMakeHero(1, 603600, 0, 0, 0, pad);
        }
        if (at < end) return;
        const auto items = PlayerInGameManager::GetPlayer(1)->equipment_backpack.GetReadOnlyArray();
        ASSERT_EQ(items.Count(), 1);
        EXPECT_TRUE(ShopConfigManager::Instance().IsSmeltEquip(items[0]->equipment_config_id));
    });
}

}  // namespace
}  // namespace game
