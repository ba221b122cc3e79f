#include "battle/loop/battle_user_db_manager.h"

#include <gtest/gtest.h>

#include "engine/core/world.h"

namespace game {
namespace {

TEST(BattleUserDB, FamiliesOfModes) {
    using Family = bool (BattleUserDB::*)() const;
    const std::pair<Family, std::vector<int32_t>> families[] = {
        {&BattleUserDB::is_pvp, {1, 2, 3, 4, 5, 6, 100001}},
        {&BattleUserDB::is_gve, {101, 103, 1012, 100101}},
        {&BattleUserDB::is_endless, {102, 104, 100102}},
        {&BattleUserDB::is_bsyz, {702, 100702}},
        {&BattleUserDB::is_single_prologue, {1000, 1001}},
        {&BattleUserDB::CanShare, {101, 102, 103, 104, 201, 702, 1012, 1100, 100001, 100101, 100102, 100702}},
    };
    BattleUserDB battle;
    for (const auto& [family, members] : families) {
        for (const int32_t mode :
             {0,   1,   2,   3,   4,    5,    6,    7,    101,  102,    103,    104,    201,    301,   401,
              501, 601, 701, 702, 1000, 1001, 1012, 1100, 1200, 100001, 100101, 100102, 100401, 100702}) {
            battle.current_game_mode = static_cast<GameMode>(mode);
            EXPECT_EQ((battle.*family)(), std::find(members.begin(), members.end(), mode) != members.end())
                << mode;
        }
    }
}

TEST(BattleUserDB, ButtonsOfALevel) {
    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    BattleFounctionVO shop, wish;
    shop.type = 4;
    shop.state = 2;
    shop.buttonpath = "panel/shop";
    shop.tips = "LATER";
    wish.type = 10;
    wish.state = 2;
    wish.buttonpath = "panel/wish";
    wish.tips = "empty";
    battle.SetBattleFunctions({&shop, nullptr, &wish});
    EXPECT_EQ(battle.GetBattleFunctionByType(ButtonFunctionType::SHOP).state, ButtonFunctionValue::LOCK);
    EXPECT_EQ(battle.GetBattleFunctionByType(ButtonFunctionType::SHARE).state, ButtonFunctionValue::NORMAL);
    EXPECT_EQ(battle.GetBattleFunctionLockTip("panel/shop"), "LATER");
    EXPECT_EQ(battle.GetBattleFunctionLockTip("panel/wish"), "");
    battle.ClearButtonFunction();
    EXPECT_EQ(battle.GetBattleFunctionLockTip("panel/shop"), "");

    EXPECT_TRUE(battle.IsShowEffect());
    battle.game_speed = 30;
    EXPECT_FALSE(battle.IsShowEffect());
}

}  // namespace
}  // namespace game
