/*
 * Checks how a battle's settings answer for different game modes and levels. The first test tries
 * the mode predicates on a bare BattleUserDB. The second installs three config tables that each
 * lock the shop button with a tip of their own, then calls SetBattleFunction for one case after
 * another. The tip that comes back tells which table was read.
 */
#include "battle/loop/battle_user_db_manager.h"

#include <gtest/gtest.h>

#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/world.h"
#include "tests/battle/sample_tables.h"

namespace game {
namespace {

TEST(BattleUserDB, FamiliesOfModes) {
    using Family = bool (BattleUserDB::*)() const;
    // Each row names the modes for which its predicate must hold. The other modes of the inner
    // loop must give false, so the lists are complete for the modes tried. Families may overlap:
    // 101 is both in is_gve and in CanShare.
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
        // A mode put in a family above but left out here would never be tried.
        for (const int32_t mode :
             {0,   1,   2,   3,   4,    5,    6,    7,    101,  102,    103,    104,    201,    301,   401,
              501, 601, 701, 702, 1000, 1001, 1012, 1100, 1200, 100001, 100101, 100102, 100401, 100702}) {
            battle.current_game_mode = static_cast<GameMode>(mode);
            EXPECT_EQ((battle.*family)(), std::find(members.begin(), members.end(), mode) != members.end())
                << mode;
        }
    }
}

// Each table has functions of its own.
template <class Manager, class Table>
void ReadWithShop(Table table, const char* tips) {
    // The rows below refer to this one by its id, 1, in their button lists.
    BattleFounctionVO& shop = table.battlefunction.Add(1);
    shop.type = static_cast<int32_t>(ButtonFunctionType::SHOP);
    shop.state = static_cast<int32_t>(ButtonFunctionValue::LOCK);
    shop.buttonpath = "panel/shop";
    shop.tips = tips;
    // A failed ASSERT leaves only this helper. The test that called it goes on with the tables as
    // they are.
    ASSERT_TRUE(ReplaceTable<Manager>(table));
}

TEST(BattleUserDB, ButtonsOfALevel) {
    TutorialBaseConfigVO tutorials;
    // No function has the id 77, so the search has to pass over it and still find the shop behind
    // it.
    tutorials.gve2button_state = {77, 1};  // one is not there
    ReadWithShop<TutorialBaseConfigManager>(tutorials, "tutorial");
    PrologueLevelCampaignConfigVO prologue;
    PrologueLevelInfo& first = prologue.level_info.Add();
    first.level = 3;
    first.button_state = {1};
    ReadWithShop<SinglePrologueLevelCampaignConfigManager>(prologue, "prologue");
    LevelCampaignConfigVO campaign;
    LevelInfo& level = campaign.level_info.Add();
    level.level = 3;
    level.button_state = {1};
    ReadWithShop<LevelCampaignConfigManager>(campaign, "empty");

    const engine::WorldScope world(std::make_shared<engine::World>());
    BattleUserDBManager& battle = BattleUserDBManager::Instance();
    // A prologue takes its own table even when a tutorial type is given. Level 3 is locked in the
    // campaign too, yet BASE yields no lock, so a tutorial keeps the campaign table out. Level 4
    // and level -1 have no row and leave the button NORMAL.
    const struct {
        int32_t level;
        bool is_prologue;
        TutorialType tutorial;
        const char* shop_tips;
    } cases[] = {
        {3, false, TutorialType::GVE, "tutorial"}, {3, true, TutorialType::GVE, "prologue"},
        {3, false, TutorialType::NONE, "empty"},   {4, false, TutorialType::NONE, ""},
        {3, false, TutorialType::BASE, ""},        {-1, true, TutorialType::NONE, ""},
    };
    for (const auto& [level_id, is_prologue, tutorial, shop_tips] : cases) {
        // The same manager serves all cases, so a call has to drop what the one before it set:
        // level 4 expects no lock right after three cases with one.
        battle.SetBattleFunction(level_id, is_prologue, tutorial, true);
        const std::string_view tips = shop_tips;
        const auto shop = battle.GetBattleFunctionByType(ButtonFunctionType::SHOP);
        EXPECT_EQ(shop.tips, tips);
        EXPECT_EQ(shop.state, tips.empty() ? ButtonFunctionValue::NORMAL : ButtonFunctionValue::LOCK);
        // The tip "empty" is a word that stands for no tip. It is still returned in the shop's
        // data, but not here.
        EXPECT_EQ(battle.IsHasBattleFunctionLockTip("panel/shop"), tips == "empty" ? "" : tips);
    }

    EXPECT_TRUE(battle.IsShowEffect());
    battle.game_speed = 30;
    EXPECT_FALSE(battle.IsShowEffect());
    EXPECT_EQ(battle.GetMapKey(), "empty");
}

}  // namespace
}  // namespace game
