#include <algorithm>
#include <gmock/gmock.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_commands.h"
#include "battle/commands/equipment/equipment_merge_commands.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/base/drag_item.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/bonds/gve_fetter_ui.h"
#include "ui/battle/equipment/equipment_advice.h"
#include "ui/battle/equipment/equipment_load_list_ui.h"
#include "ui/battle/equipment/hero_big_back_pack_ui.h"
#include "ui/battle/equipment/hero_equipment_recommend_ui.h"
#include "ui/battle/equipment/level_filter.h"
#include "ui/battle/equipment/mates.h"
#include "ui/battle/formations/magic_formation_ui.h"
#include "ui/battle/heroes/hero_operation_ui.h"
#include "ui/battle/making/equip_synthesis_main_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/synthesis_result_show_ui.h"
#include "ui/battle/notices/battle_all_tips_ui.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/battle/skills/hand_skills_ui.h"

namespace game {
namespace {

using engine::Shared;

TEST_F(WorkshopTest, WhatAnyHeroWearsIsTakenOffInTheList) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    ASSERT_GT(hero->equipment_backpack.Count(), 0);
    const Equipment item = hero->equipment_backpack[0];
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    backpack.Open();
    Press(backpack.btn_equip_list);
    GoOn();
    const auto* first = RowIn<EquipmentLoadListItem>(
        backpack.equipmentLoadListUI->Object(),
        [&](const EquipmentLoadListItem& row) { return row.item_list[0]->Item() == item; });
    ASSERT_TRUE(first);
    Tap(PixelOf(*first->item_list[0]->face));
    EXPECT_TRUE(Hud().battleAllTipsUI.Active()) << "what is it?";
    Press(first->item_list[0]->btn_unload);
    GoOn();
    EXPECT_TRUE(Me().equipment_backpack.Contains(item));
    EXPECT_FALSE(first->item_list[0]->Item());

    constexpr int32_t recasts = 5;
    Player().player_skill = PlayerSkillVO(recasts, 0, false);
    PlayerSkillSlot& skill = *Hud().heroSkillUseUI->player_skill_item;
    skill.InitData();
    GoOn();
    ASSERT_TRUE(skill.Visible());
    for (const engine::Vec2 elsewhere : {PixelOf(skill), PixelOf(*first->hero_icon)}) {
        const auto* cell = RowIn<BigEquipBackPackItem>(
            backpack.gveBigEquipmentGridAdapter->Object(),
            [&](const BigEquipBackPackItem& each) { return each.Item() == item; });
        ASSERT_TRUE(cell);
        Drag(PixelOf(*cell->face), PixelOf(*first->item_list[0]->face));
        EXPECT_EQ(first->item_list[0]->Item(), item) << "pulled there, he wears it again";
        Drag(PixelOf(*first->item_list[0]->face), elsewhere);
        EXPECT_FALSE(first->item_list[0]->Item()) << "everywhere but at his place he takes it off";
    }
    backpack.Close();
    backpack.Open();
    EXPECT_FALSE(backpack.equipmentLoadListUI.Active()) << "the list goes with the backpack";
}

TEST_F(WorkshopTest, WhatSuitsAHeroIsMarkedWhileOneReadsIt) {
    const HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    const HeroEquipmentRecommendUI& list = *backpack.equipmentRecommendUI;
    Give({102, 202});  // 103 is recommended, and so are others of its kind
    const auto marks = [&] {
        std::vector<bool> recommended;
        for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
            recommended.push_back(backpack.MarksOf(*item).recommended);
        return recommended;
    };
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    GoOn();
    ASSERT_TRUE(backpack.Visible());
    EXPECT_THAT(marks(), ::testing::ElementsAre(false, false));
    Press(backpack.btn_recommend);
    GoOn();
    EXPECT_THAT(marks(), ::testing::ElementsAre(true, false));
    const auto* row = RowIn<HeroEquipmentRecommendItem>(list.Object(), [](const auto&) { return true; });
    ASSERT_TRUE(row);
    Tap(PixelOf(*row->face));
    EXPECT_TRUE(Hud().battleAllTipsUI.Active()) << "what is it?";
    Hud().battleAllTipsUI->Close();
    Press(backpack.btn_recommend);
    EXPECT_FALSE(list.Visible());
    EXPECT_THAT(marks(), ::testing::ElementsAre(false, false));
    Press(backpack.btn_recommend);
    EXPECT_TRUE(list.Visible());
    Hud().ShowHero(-1);
    GoOn();
    EXPECT_FALSE(list.Visible()) << "it goes with the hero";
}

TEST_F(WorkshopTest, EscapeClosesWhatHasOpenedLast) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    backpack.Open();
    Press(backpack.btn_equip_list);
    Press(backpack.btn_open_synthesis);
    Press(backpack.btn_open_tips);
    const engine::Component* const panels[] = {Hud().battleAllTipsUI.Get(),
                                               backpack.equipmentLoadListUI.Get(), &backpack};
    for (const engine::Component* panel : panels) {
        ASSERT_TRUE(panel->Visible());
        Strike(engine::Key::Escape);
        EXPECT_FALSE(panel->Visible());
    }
}

// A question brings its panel to the front for the rest of the battle.
TEST_F(WorkshopTest, WhatSomethingIsStandsInFrontOfTheBackpack) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    backpack.Open();
    backpack.sellEquipmentUI->ShowConfirm("", {}, "");
    backpack.sellEquipmentUI->Close();
    Press(backpack.btn_open_synthesis);
    Press(backpack.btn_open_tips);
    ASSERT_TRUE(Hud().battleAllTipsUI.Active());
    EXPECT_GT(Hud().battleAllTipsUI->Object().SiblingIndex(), backpack.Object().SiblingIndex());
}

// Rounds close the panels, also while one asks something.
TEST_F(WorkshopTest, QuestionsEndWithTheirPanels) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    MagicFormationUI& formations = *Hud().magicFormationUI;
    const auto open = [&](bool has_formations) { has_formations ? formations.Open({}) : backpack.Open(); };
    const Widget<MainConfirmUI> questions[] = {backpack.sellEquipmentUI, formations.synthesisAnimaTipsUI};
    for (const bool has_formations : {false, true}) {
        const MainConfirmUI& question = *questions[has_formations];
        open(has_formations);
        questions[has_formations]->ShowConfirm("", {}, "");
        ASSERT_TRUE(question.Visible());
        Hud().CloseLeftPanel();
        open(has_formations);
        EXPECT_FALSE(question.Visible());
    }
}

// What a hero of so many stars, from 0, says to an item: in a free place, or in that of something he wears.
struct Offer {
    std::vector<int32_t> worn;
    int32_t item;
    int32_t replaced;  // place; -1 for a free one
    int32_t star;
    std::string_view why_not;
};

TEST_F(WorkshopTest, HeroesWearWhatTheScreensOffer) {
    const int32_t smid = Me().heroInBattleSMID[0];
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(smid);
    ASSERT_EQ(hero->hero_original_id, 602000);
    const auto wear = [&](const Equipment& item, const Equipment& replaced) {
        SendCommand(command::equipment_load, smid, item->smid, replaced ? replaced->smid : -1);
        GoOn();
    };
    for (const auto& [worn, id, replaced, star, why_not] : std::vector<Offer>{
             {{}, 101, -1, 4, ""},
             {{101}, 201, -1, 4, ""},
             {{101}, 102, -1, 4, "GVE_WARNING_15"},  // one of a kind
             {{101}, 102, 0, 4, ""},                 // but a better one may take its place
             {{101}, 101, 0, 4, "GVE_WARNING_15"},
             {{101, 201}, 102, 1, 4, "GVE_WARNING_15"},
             {{101, 201, 301, 401}, 501, -1, 4, "GVE_WARNING_13"},
             {{101, 201, 301, 401}, 501, 2, 4, ""},
             {{101, 201}, 301, -1, 1, "GVE_WARNING_14"},  // with another star
             {{}, 6001, -1, 4, ""},                       // his own
             {{}, 6002, -1, 4, "GVE_WARNING_16"},         // somebody else's
         }) {
        hero->star = 4;
        while (hero->equipment_backpack.Count() > 0) {
            SendCommand(command::unload_equipment, smid, hero->equipment_backpack[0]->smid);
            GoOn();
        }
        Give(worn);
        while (Me().equipment_backpack.Count() > 0) wear(Me().equipment_backpack[0], nullptr);
        Give({id});
        hero->star = star;
        const Equipment item = Me().equipment_backpack[0];
        const Equipment old = hero->GetEquipmentBackpackByIndex(replaced);
        EXPECT_EQ(EquipmentAdvice::InPlaceOf(Me(), *hero, *item, old).why_not, why_not) << id;
        if (!why_not.empty()) continue;
        wear(item, old);
        EXPECT_TRUE(hero->equipment_backpack.Contains(item)) << id;
    }
}

TEST_F(WorkshopTest, WhatIsGoneIsNoLongerOffered) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101, 101, 101, 201});
    backpack.Open();
    GoOn();
    const Equipment sold = Me().equipment_backpack[3], shared = Me().equipment_backpack[0];
    backpack.Choose(sold);
    ASSERT_TRUE(backpack.chosen_gob.Active());
    SendCommand(command::sell_equipment, sold->smid);
    GoOn();
    EXPECT_FALSE(backpack.chosen_gob.Active());
    EXPECT_FALSE(backpack.equipmentDescUI.Active());

    EquipSynthesisUI& merging = *Hud().equipSynthesisMainUI->equipSynthesisUI;
    Hud().equipSynthesisMainUI->Open({});
    GoOn();
    EXPECT_FALSE(merging.synthesis_button->Interactable()) << "nothing is chosen";
    EXPECT_EQ(merging.txt_synthesis_success_pro->Value(), "0%");
    for (int32_t place = 0; place < 3; ++place) merging.ChooseItem(Me().equipment_backpack[place]);
    ASSERT_TRUE(merging.synthesis_button->Interactable());
    Mates::Share({shared});
    GoOn();
    EXPECT_FALSE(merging.IsSynthesisChoose(shared));
    EXPECT_FALSE(merging.synthesis_button->Interactable());
}

TEST_F(WorkshopTest, ThreeOfALevelAreMergedInTheBackpack) {
    const HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101, 101, 201, 301});
    Hud().OpenEquipment(Wearing::Sort::usual);
    GoOn();
    Press(backpack.btn_open_synthesis);
    GoOn();
    const auto cells = RowsIn<BigEquipBackPackItem>(backpack.gveBigEquipmentGridAdapter->Object());
    ASSERT_EQ(cells.size(), 4u);
    for (size_t place = 0; place < 4; ++place) {
        EXPECT_EQ(backpack.synthesis_button->Interactable(), place == 3);
        Tap(PixelOf(*cells[place]->face));
        GoOn();
    }
    Press(backpack.synthesis_button);
    Press(backpack.autoSynthesisEquipmentUI->btn_confirm);
    GoOn();
    EXPECT_EQ(Me().equipment_backpack.Count(), 2);
    EXPECT_TRUE(backpack.synthesisResultShowUI.Active());
    EXPECT_FALSE(backpack.synthesis_button->Interactable()) << "they are gone";
    for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
        EXPECT_FALSE(backpack.MarksOf(*item).chosen) << "what is left over isn't merged with the next ones";
}

TEST_F(WorkshopTest, AnItemIsRefusedByWhosePlacesAreFull) {
    const Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(Me().heroInBattleSMID[0]);
    while (hero->equipment_backpack.Count() > 0) {
        SendCommand(command::unload_equipment, hero->SMID(), hero->equipment_backpack[0]->smid);
        GoOn();
    }
    hero->star = 4;
    Give({101, 201, 301, 401, 502});
    Hud().ShowHero(hero->SMID());
    GoOn();
    const auto drop = [&](int32_t id, engine::Vec2 to) {
        const auto* cell = RowIn<BigEquipBackPackItem>(
            Hud().equipment_big_bp_ui->gveBigEquipmentGridAdapter->Object(),
            [&](const BigEquipBackPackItem& each) { return each.Item()->equipment_config_id == id; });
        ASSERT_TRUE(cell) << id;
        Drag(PixelOf(*cell->face), to);
    };
    const HeroOperationUI& panel = *Hud().operationUI;
    for (const int32_t id : {101, 201, 301, 401}) drop(id, PixelOf(*panel.face));
    ASSERT_EQ(hero->equipment_backpack.Count(), 4);
    drop(502, PixelOf(*panel.face));
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(502)) << "it's better, but he hasn't been asked to change";
    drop(502, PixelOf(*panel.operationEquipItems[0]->face));
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(101));
}

TEST_F(WorkshopTest, TheBackpackKeepsKindsFromSalesAndTheWorkshopOthersFromMerges) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101, 101, 101, 201});
    backpack.Open();
    GoOn();
    backpack.Choose(Me().equipment_backpack[0]);
    Press(backpack.equipment_lock_button);
    GoOn();
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    GoOn();
    EquipSynthesisUI& merging = *making.equipSynthesisUI;
    const auto can_merge_all = [&] {
        Press(merging.btn_choose_all);
        GoOn();
        return merging.synthesis_button->Interactable();
    };
    EXPECT_TRUE(can_merge_all());
    merging.ChooseItem(Me().equipment_backpack[0]);
    GoOn();
    Press(merging.equipment_lock_button);
    GoOn();
    EXPECT_FALSE(can_merge_all());
    const auto may_be_locked = [&](int32_t id) {
        const auto* cell = RowIn<EquipSynthesisItem>(
            merging.equipSynthesisGridAdapter->Object(),
            [&](const auto& each) { return each.Item()->equipment_config_id == id; });
        return cell && cell->click_gob.Active();
    };
    merging.ChooseItem(Me().equipment_backpack[3]);
    GoOn();
    EXPECT_TRUE(may_be_locked(201)) << "was touched last";
    EXPECT_FALSE(may_be_locked(101));
    making.Close();
    backpack.Open();
    GoOn();
    Press(backpack.batch_sell_button);
    GoOn();
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(101, 101, 101));
}

TEST_F(WorkshopTest, AnItemOfAFullBackpackIsPulledAsideAndThenIntoTheBin) {
    constexpr size_t count = 30;
    Give(std::vector<int32_t>(count, 101));
    Hud().OpenEquipment(Wearing::Sort::usual);
    GoOn();
    const engine::Vec2 item = PixelOf("bigpackequip101");
    Hold(item);
    Hold(item + engine::Vec2{60, 0});
    ASSERT_TRUE(DragItem::IsDragging());
    const engine::Vec2 bin = PixelOf("rubbish_gob");
    Hold(bin);
    Hover(bin);
    GoOn();
    EXPECT_EQ(Backpack().size(), count - 1);
}

TEST_F(WorkshopTest, WhereItemsAreMergedOneLocksOnlyWhatOneSees) {
    Give({101, 101, 101, 102});
    EquipSynthesisMainUI& making = *Hud().equipSynthesisMainUI;
    making.Open({});
    GoOn();
    EquipSynthesisUI& merging = *making.equipSynthesisUI;
    const Equipment item = Me().equipment_backpack[3];
    merging.ChooseItem(item);
    GoOn();
    Press(merging.equipment_lock_button);
    GoOn();
    EXPECT_TRUE(merging.IsLocked(item));
    EXPECT_FALSE(merging.IsSynthesisChoose(item));
    Tap(PixelOf(*merging.level_filter->level_chips[0]));
    GoOn();
    EXPECT_FALSE(merging.equipment_lock_button.Active());
}

TEST_F(WorkshopTest, WhatWasSmeltedIsSeenAmongWhatCanBeMergedButNeverChosen) {
    Give({702, 702, 702});
    Hud().equipSynthesisMainUI->Open({});
    GoOn();
    EquipSynthesisUI& merging = *Hud().equipSynthesisMainUI->equipSynthesisUI;
    const auto* cell = RowIn<EquipSynthesisItem>(merging.equipSynthesisGridAdapter->Object());
    ASSERT_TRUE(cell);
    EXPECT_EQ(cell->Item()->equipment_config_id, 702);
    EXPECT_TRUE(cell->face->lock_gob.Active());
    Press(merging.btn_choose_all);
    merging.ChooseItem(cell->Item());
    GoOn();
    EXPECT_FALSE(merging.btn_close_synthesis->Interactable()) << "nothing is chosen";
}

// A boss may leave something at any time.
TEST_F(WorkshopTest, WhatComesUnderTheFingerIsNeitherChosenNorSold) {
    Give({101, 201});
    const auto press_while_something_comes = [&](engine::Vec2 pixel) {
        Hold(pixel);
        Player().equipment_backpack.Add(InGameShopManager::CreatEqipment(102));  // lies before the others
        Player().RefreshEquipment();
        GoOnAt(pixel, true);
        Hover(pixel);
        GoOn();
    };
    const HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Hud().OpenEquipment(Wearing::Sort::usual);
    GoOn();
    press_while_something_comes(PixelOf(*backpack.batch_sell_button));
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(101, 201, 102));

    Press(backpack.btn_open_synthesis);
    GoOn();
    press_while_something_comes(PixelOf("bigpackequip101"));
    EXPECT_THAT(Backpack(), ::testing::ElementsAre(101, 201, 102, 102));
    for (const Equipment& item : Me().equipment_backpack.GetReadOnlyArray())
        EXPECT_FALSE(backpack.MarksOf(*item).chosen) << item->equipment_config_id;
}

TEST_F(WorkshopTest, TheBackpackOpensWithAllThatIsInIt) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    Give({101});
    backpack.Open();
    backpack.level_filter->SetLevel(2);
    GoOn();
    EXPECT_FALSE(Seen("bigpackequip101"));
    backpack.Close();
    backpack.Open();
    GoOn();
    EXPECT_TRUE(Seen("bigpackequip101"));
}

TEST_F(WorkshopTest, TheBackpackThatOpensWithAHeroClosesWithHim) {
    Give({101});
    Hud().shop_new_ui->HideShopUI();  // in its place
    GoOn();
    Hud().ShowHero(Me().heroInBattleSMID[0]);
    Press(Hud().equipment_big_bp_ui->big_packpack_button);
    Hud().equipSynthesisMainUI->Close();
    ASSERT_TRUE(Hud().HasBackpackOpen());
    Hud().ShowHero(-1);
    EXPECT_FALSE(Hud().HasBackpackOpen());
}

TEST_F(WorkshopTest, TheBackpackIsForNobodyWhenItsHeroIsSold) {
    HeroBigBackPackUI& backpack = *Hud().equipment_big_bp_ui;
    backpack.Open();
    const auto heroes = Me().heroInBattleSMID.GetReadOnlyArray();
    const auto bare = std::ranges::find_if(heroes, [](int32_t smid) {
        return BasicHeroManager::Instance().GetHero(smid)->equipment_backpack.Count() == 0;
    });
    ASSERT_NE(bare, heroes.end()) << "else what he has worn comes into the backpack";
    Hud().ShowHero(*bare);
    GoOn();
    EXPECT_FALSE(backpack.btn_equip_list.Active());
    Press("sell_button");
    GoOn();
    ASSERT_TRUE(backpack.Visible());
    EXPECT_TRUE(backpack.btn_equip_list.Active());
    EXPECT_FALSE(backpack.btn_recommend.Active());
}

TEST_F(DuelTest, AnOpponentIsNotDressed) {
    BattleHud& hud = *BattleHud::Current();
    PlayerInGameManager::GetPlayer(Me().session_id)
        ->equipment_backpack.Add(InGameShopManager::CreatEqipment(101));
    hud.OpenEquipment(Wearing::Sort::usual);
    GoOn();
    const auto heroes = BasicHeroManager::Instance().GetHeroes();
    const auto other = std::ranges::find_if(heroes, [](int32_t smid) {
        return BasicHeroManager::Instance().GetHero(smid)->player_session_id != Me().session_id;
    });
    ASSERT_NE(other, heroes.end());
    hud.ShowHero(*other);
    GoOn();
    EXPECT_EQ(hud.OpenHero(), *other);
    EXPECT_FALSE(hud.HasBackpackOpen());
    hud.OpenLeftPanel(*hud.fetter_ui);
    hud.ShowHero(*other);
    EXPECT_TRUE(hud.fetter_ui.Active()) << "the player reads on";
}

// Its battles know fewer commands.
TEST_F(SiegeTest, WhatIsOfferedThereWorks) {
    BattleHud& hud = *BattleHud::Current();
    EXPECT_FALSE(hud.btn_emoji.Active());
    EXPECT_FALSE(hud.shop_new_ui->auto_toggle.Active()) << "there is no line-up to wait for";
    PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(Me().session_id);
    const Equipment item = InGameShopManager::CreatEqipment(101);
    me.equipment_backpack.Add(item);
    hud.equipment_big_bp_ui->Open();
    GoOn();
    DragIntoBin(PixelOf("bigpackequip101"));
    EXPECT_FALSE(Me().equipment_backpack.Contains(item));
}

}  // namespace
}  // namespace game
