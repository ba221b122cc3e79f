#include "battle/commands/equipment/alchemy.h"

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/alchemy_commands.h"
#include "battle/commands/equipment/equipment.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/equipment/equipment_load_list_ui.h"
#include "ui/battle/equipment/handbook_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/operation_equip_item.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/materials_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"

namespace game {
namespace {

using engine::Shared;

// Six heroes in the endless mode, and materials for alchemy.
class AlchemyTest : public WorkshopTest {
  protected:
    AlchemyTest() : WorkshopTest(Recorded("alchemy")) {}
};

TEST_F(AlchemyTest, WhatIsShownIsMade) {
    PlayerInGameVO& player = Player();
    auto& owned = player.alchemy->alchemy_equipment_backpack;
    const struct {
        std::vector<int32_t> items;  // from 9001 on by their worth
        int32_t made;
        bool is_known;
    } cases[] = {
        {{9001, 9002}, 9003, true},  {{9001, 9001, 9002}, 9004, false}, {{9003, 9005}, 9008, false},
        {{9001}, -1, false},         {{9004, 9005}, -1, false},  // more than he can
        {{9004, 6001}, 6001, false}, {{9003, 6001}, -1, false},  // only some join with it
    };
    for (const auto& one : cases) {
        owned.Clear();
        player.equipment_backpack.Clear();
        std::vector<Equipment> items;
        for (const int32_t id : one.items) {
            const bool is_alchemy = id > 9000;
            items.push_back(is_alchemy ? InGameShopManager::CreatAlchemyEquipmentVO(id)
                                       : InGameShopManager::CreatEqipment(id));
            (is_alchemy ? owned : player.equipment_backpack).Add(items.back());
        }
        const AlchemyOutcome outcome = AlchemyOutcome::Of(Me(), items);
        EXPECT_EQ(outcome.equip_id, one.made);
        EXPECT_EQ(outcome.is_known, one.is_known);
        EXPECT_EQ(outcome.command.has_value(), one.made != -1);
        if (!outcome.command) continue;
        SendCommand(*outcome.command);
        GoOn();
        ASSERT_EQ(owned.Count(), 1);
        EXPECT_EQ(owned[0]->equipment_config_id, one.made);
        player.alchemy->has_synthesis_alchemy_equipment.Remove(one.is_known ? -1 : one.made);
    }
}

TEST_F(AlchemyTest, NothingIsUsedUpBeforeThePlayerHasAgreed) {
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    making.SetPage(2);
    GoOn();
    auto& owned = Player().alchemy->alchemy_equipment_backpack;
    owned.Clear();
    for (const int32_t id : {9001, 9002}) {
        owned.Add(InGameShopManager::CreatAlchemyEquipmentVO(id));
        making.alchemySynthesisUI->ChooseItem(owned[owned.Count() - 1]);
    }
    GoOn();
    const MainConfirmUI& question = *making.autoSynthesisEquipmentUI;
    Press(making.alchemySynthesisUI->btn_synthesis);
    ASSERT_TRUE(question.Visible());
    Press(question.btn_cancel);
    GoOn();
    EXPECT_EQ(owned.Count(), 2);
    Press(making.alchemySynthesisUI->btn_synthesis);
    Press(question.btn_confirm);
    OwnPlayer::Current().changed.Raise();
    EXPECT_FALSE(making.synthesisResultShowUI.Active()) << "the battle hasn't made it yet";
    GoOn();
    EXPECT_TRUE(making.synthesisResultShowUI.Active());
    ASSERT_EQ(owned.Count(), 1);
    EXPECT_EQ(owned[0]->equipment_config_id, 9003);
}

TEST_F(AlchemyTest, WhatAHeroWearsIsTakenOffWhereItIsDescribed) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const Equipment item = Me().alchemy->alchemy_equipment_backpack[0];
    SendCommand(command::load_alchemy_equipment, hero->SMID(), item->smid, -1);
    GoOn();
    ASSERT_TRUE(hero->alchemy_equipment_backpack.Contains(item));
    Hud().equipSynthesisMainUI->OpenAlchemy(item);
    GoOn();
    Press(Hud().equipSynthesisMainUI->alchemySynthesisUI->load_button);
    GoOn();
    EXPECT_TRUE(Me().alchemy->alchemy_equipment_backpack.Contains(item));
}

TEST_F(AlchemyTest, WhatIsDroppedOnAPlaceOfAHeroReplacesWhatHeWearsThere) {
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    making.SetPage(2);
    const AlchemySynthesisUI& panel = *making.alchemySynthesisUI;
    Press(panel.btn_equip_list);
    GoOn();
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    const auto* row = RowIn<EquipmentLoadListItem>(panel.equipmentLoadListUI->Object());
    ASSERT_TRUE(row);
    EXPECT_FALSE(row->item_list[1].Active()) << "he has one place";
    const auto drop = [&](int32_t id, const OperationEquipItem& place) {
        const auto* item = RowIn<EquipSynthesisItem>(
            panel.alchemyGridAdapter->Object(), [&](const EquipSynthesisItem& each) {
                return each.HeroSmid() == -1 && each.Item()->equipment_config_id == id;
            });
        ASSERT_TRUE(item);
        Drag(PixelOf(*item->face), PixelOf(*place.face));
        GoOn();
        ASSERT_EQ(hero->alchemy_equipment_backpack.Count(), 1);
        EXPECT_EQ(hero->alchemy_equipment_backpack[0]->equipment_config_id, id);
    };
    drop(9003, *row->item_list[0]);
    drop(9001, *row->item_list[0]);  // worth less, but he has asked for it
    Drag(PixelOf(*row->item_list[0]->face), PixelOf(*panel.value_text));
    GoOn();
    EXPECT_EQ(hero->alchemy_equipment_backpack.Count(), 0);
    making.Close();
    making.Open({});
    making.SetPage(2);
    EXPECT_FALSE(panel.equipmentLoadListUI.Active()) << "the list goes with the panel";

    // The same in his own panel.
    Hud().operationUI->Open(hero->SMID());
    GoOn();
    const OperationEquipItem& place = *Hud().operationUI->operationAlchemyEquipItems[0];
    drop(9002, place);
    drop(9003, place);
    Drag(PixelOf(*place.face), {640, 100});
    GoOn();
    EXPECT_EQ(hero->alchemy_equipment_backpack.Count(), 0);
}

TEST_F(AlchemyTest, ItsHandbookLeadsBackAllTheWay) {
    const EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    Hud().equipment_big_bp_ui->Open();
    Press(Hud().equipment_big_bp_ui->big_packpack_button);
    Press(making.btn_alchemy);
    Press(making.alchemySynthesisUI->btn_handbook);
    Press(Hud().handbookUI->close_button);
    EXPECT_TRUE(making.alchemySynthesisUI->Visible());
    Press(making.btn_close);
    EXPECT_TRUE(Hud().HasBackpackOpen());
}

}  // namespace
}  // namespace game
