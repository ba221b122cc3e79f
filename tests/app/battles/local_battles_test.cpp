#include "app/battles/local_battles.h"

#include <gtest/gtest.h>

#include "app/stores/user_db_manager.h"

namespace game {
namespace {

TEST(LocalBattles, HeroesWearWhatThePlayerHas) {
    UserDBManager& store = UserDBManager::Instance();
    store.hero_to_equip_map[600100].hero_equip_one = {{2, 51}, {1, 50}, {3, 99}};  // nobody knows 99
    store.hero_equip_map[50] = PetEquipInfo(50, 7, 600100, false, 12, {PetEquipBuffInfo(1, 2, 3)});
    store.hero_equip_map[51] = PetEquipInfo(51, 8, 600100, false);
    const std::vector<S2C_GveEquipBattle> expected = {
        {.id = 8, .trigger_id = -1}, {.id = 7, .buffs = {{.type = 2, .buf = 1, .val = 3}}, .trigger_id = 12}};
    EXPECT_EQ(GetHeroBattleEquips(600100), expected);
    EXPECT_TRUE(GetHeroBattleEquips(600200).empty());
    store.hero_to_equip_map.Clear();
    store.hero_equip_map.Clear();
}

}  // namespace
}  // namespace game
