#include "battle/players/smelting.h"

#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/battle_levels.h"
#include "config/records/raid.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tests/ui/battle/prepared_battles.h"
#include "tools/pack_content/sample_content.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/smelt_equipment_pop_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"

namespace game {
namespace {

using engine::Shared;

TEST_F(WorkshopTest, WhatIsShownIsSmelted) {
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray())
        BasicHeroManager::Instance().GetHero(smid)->equipment_backpack.Clear();
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    const struct {
        std::vector<int32_t> items;
        int32_t made;  // shown first; -1: nothing can be made
        std::vector<int32_t> left;
    } cases[] = {
        {{102, 202}, 702, {702}},           {{103, 202}, 702, {702}},  // the lower level counts
        {{102, 103, 203}, 703, {102, 703}},                            // the better ones first
        {{101, 201}, -1, {101, 201}},                                  // of a level that no formula takes
        {{102, 102}, -1, {102, 102}},       {{104, 204}, 704, {704}},
        {{105, 205}, -1, {105, 205}},        // these formulas don't go as far
        {{102, 202, 302}, 702, {302, 702}},  // the trident is for those who know it
    };
    for (const auto& one : cases) {
        Give(one.items);
        EXPECT_EQ(EquipSynthesisMainUI::IsCanSmelt(Me()), one.made != -1);
        making.Open({});
        GoOn();
        Press(making.btn_smelt);
        GoOn();
        const auto& rows = *making.smeltEquipmentPopUI->smeltSynthesisListAdapter->Data;
        ASSERT_FALSE(rows.empty());
        EXPECT_EQ(rows[0].is_can_synthesis ? rows[0].equip_config_id : -1, one.made);
        if (rows[0].is_can_synthesis) {
            SendCommand(Smelting::CommandFor(rows[0]));
            GoOn();
            EXPECT_TRUE(making.synthesisResultShowUI.Active());
            EXPECT_FALSE(making.synthesisResultShowUI->obj_is_success.Active()) << "no level was raised";
        }
        EXPECT_THAT(Backpack(), ::testing::ElementsAreArray(one.left));
        making.Close();
    }
}

TEST_F(WorkshopTest, ADoubleTapSmeltsNothingOfTheNextItems) {
    for (const int32_t smid : Me().heroInBattleSMID.GetReadOnlyArray())
        BasicHeroManager::Instance().GetHero(smid)->equipment_backpack.Clear();
    Give({102, 202, 102, 202});
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    GoOn();
    Press(making.btn_smelt);
    GoOn();
    const auto* first = RowIn<SmeltSynthesisItem>(making.smeltEquipmentPopUI->Object());
    ASSERT_TRUE(first);
    const engine::Vec2 button = PixelOf(*first->btn_smelt);
    Press(first->btn_smelt);
    GoOnAt(button, false);
    Tap(button);
    GoOn();
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(102, 202, 702));
}

TEST_F(WorkshopTest, AnItemIsSmeltedFromItsDescriptionForWhoWearsIt) {
    const int32_t smid = Me().heroInBattleSMID[0];
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    const struct {
        std::vector<int32_t> items;  // the first one is looked at
        int32_t made;                // -1: the battle refuses it, so nothing is offered
    } cases[] = {
        {{102, 202}, 702}, {{103, 202}, 702}, {{103, 204}, 703},
        {{103}, -1},       {{101, 201}, -1},  {{302, 402}, 802},
    };
    for (const auto& one : cases) {
        for (const bool is_worn : {false, true}) {
            hero->equipment_backpack.Clear();
            Give(one.items);
            const Equipment item = Player().equipment_backpack[0];
            if (is_worn) {
                Player().equipment_backpack.Remove(item);
                hero->equipment_backpack.Add(item);
            }
            const int32_t wearer = is_worn ? smid : -1;
            const std::vector<SmeltSynthesisInfo> offers = Smelting::With(Me(), {item, wearer});
            const bool is_offered = !offers.empty() && offers[0].is_can_synthesis;
            EXPECT_EQ(is_offered ? offers[0].equip_config_id : -1, one.made);
            if (!is_offered) continue;
            backpack.Open();
            is_worn ? backpack.ShowWorn(item, smid) : backpack.Choose(item);
            Press(backpack.btn_smelt);
            GoOn();
            EXPECT_TRUE(backpack.smeltTipsUI.Active());
            SendCommand(Smelting::CommandFor(offers[0]));
            GoOn();
            EXPECT_EQ(backpack.synthesisResultShowUI->equip_name->Value(),
                      EquipmentLook::OfConfig(one.made).name);
            const auto& owner = is_worn ? hero->equipment_backpack : Player().equipment_backpack;
            ASSERT_EQ(owner.Count(), 1);
            EXPECT_EQ(owner[0]->equipment_config_id, one.made);
            backpack.Close();
        }
    }
}

// Tables of others have items that are made for one hero.
TEST_F(WorkshopTest, ASpecialItemIsMadeOfUsualOnes) {
    auto& next = const_cast<EquipmentConfigVO&>(*ShopConfigManager::Instance().TryGetEquipmentVOByID(102));
    const auto usual = std::exchange(next.is_special, 1);
    Give({101, 101, 101});
    const auto backpack = Me().equipment_backpack.GetReadOnlyArray();
    EXPECT_EQ(SynthesisOutcome::Of(Me(), {backpack.begin(), backpack.end()}).merged, 3);
    next.is_special = usual;
}

// But for the lesson, and a level that only recorded battles have.
template <class Table>
void ExpectSmelting(GameMode mode, std::string_view table, int32_t left_out) {
    BattleUserDB battle{.current_game_mode = mode};
    for (const auto& [level, row] : TableOf<Table>(SampleContent().Resource(table)).level_info) {
        battle.battle_level = level;
        EXPECT_EQ(Smelting::OpensAt(battle).has_value(), level != left_out) << table << ' ' << level;
    }
}
TEST(SmeltingLevels, AreAll) {
    LoadSampleTables();
    ExpectSmelting<GveBattleConfigVO>(GameMode::gve, "gve_battle_config.bytes", 1);
    ExpectSmelting<EndlessBattleConfigVO>(GameMode::endless, "endless_battle_config.bytes", 901);
    ExpectSmelting<RaidBattleConfigVO>(GameMode::raid, "raid_battle_config.bytes", 0);
}

}  // namespace
}  // namespace game
