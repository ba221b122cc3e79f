#include "net/messages/wearing.h"

#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "base/number_set.h"
#include "engine/core/text.h"
#include "engine/templates/view_template.h"
#include "net/messages/items.h"
#include "tests/app/scripts/test_scripts.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/heroes/wearing/hero_rune_wearing_ui.h"
#include "ui/heroes/wearing/hero_strengthen_ui.h"
#include "ui/heroes/wearing/hero_wing_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr int32_t wearer = 602000, sorceress = 601900, stranger = 600300;

class WearingTest : public ScreenTest {
  protected:
    WearingTest() {
        OpenLevels({3});
        own.UpdateHeroAccesory({.accessorys = {{1, 1900001, 2, 1}, {2, 1900001, 1, 1}, {3, 1900004, 1, 1}},
                                .wear_infos = {{.hero_id = wearer, .site_wear_infos = {{0, 1}}},
                                               {.hero_id = sorceress, .site_wear_infos = {{0, 3}}}}});
    }
    void OpenLevels(const std::vector<int32_t>& levels) {
        auto& open = Store<CampaignProgress>().gveLevelInfo.unlock_gve_level;
        open.clear();
        for (const int32_t level : levels) tolvi::AddNumber(open, level - 1);
    }
    template <class Page>
    Page& Make() {
        return engine::MakeView<Page>(SceneObject::Make("page", root));
    }

    Accessories& own = Store<Accessories>();
};

std::vector<std::string> Told(const std::vector<BonusLine>& lines) {
    std::vector<std::string> told;
    for (const BonusLine& line : lines)
        told.push_back(
            engine::Concat(line.trigger_type, ' ', line.buff_value.ToFloat(), line.is_number ? "" : "%"));
    return told;
}

TEST_F(WearingTest, WhatIsWornAddsUpByKind) {
    EXPECT_THAT(Told(BonusLines::OfAccessories(wearer).All()),
                ElementsAre("10 3%", "11 3%", "12 15%", "13 15%"));
    EXPECT_TRUE(BonusLines::OfAccessories(stranger).All().empty());

    Store<Backpack>().UpdatePackageHeroRune(
        {.rune_map = {{1, {.level = 3, .buffs = {2101, 2102}}}, {2, {.level = 1, .buffs = {2102, 9}}}},
         .hero_rune_map = {{wearer, {.site_map = {{1, 1}, {2, 2}, {3, 77}}}}}});
    const std::vector<BonusLine> runes = BonusLines::OfRunes(wearer).All();
    ASSERT_EQ(runes.size(), 3u);
    EXPECT_EQ(runes[0].buff_value.ToInt(), 88);
    EXPECT_TRUE(runes[0].is_number);
    EXPECT_NEAR(runes[1].buff_value.ToFloat(), 6.6 + 3, 0.01);
}

TEST_F(WearingTest, AMarkTellsOfAnEmptyPlaceAndOfCopies) {
    using Ui = HeroAccessoriesUI;
    EXPECT_TRUE(Ui::IsHeroAccessoryUpGrade(1));
    EXPECT_FALSE(Ui::IsHeroAccessoryUpGrade(3)) << "no copy";
    EXPECT_FALSE(Ui::IsHeroAccessoryUpGrade(99));
    EXPECT_TRUE(Ui::IsShowRedDot(wearer));
    EXPECT_FALSE(Ui::IsShowRedDot(sorceress));
    EXPECT_TRUE(Ui::IsShowRedDot(stranger)) << "an empty place";
    OpenLevels({3, 4});
    EXPECT_TRUE(Ui::IsShowRedDot(sorceress)) << "another one is open";
    OpenLevels({});
    EXPECT_FALSE(Ui::IsShowRedDot(wearer));
}

// What nobody wears is offered first; a press asks the server, and the answer shows it.
TEST_F(WearingTest, APieceIsPutOnWithTwoPresses) {
    auto& page = Make<HeroStrengthenUI>();
    page.Open(sorceress);
    runtime.Frame();
    EXPECT_FALSE(page.accessoriesUI->items[0]->lock_gob->Active());
    EXPECT_TRUE(page.accessoriesUI->items[1]->lock_gob->Active());
    EXPECT_EQ(page.bag->thingListAdapter->GetItemsCount(), 3);
    sent.clear();
    Press(page.bag->btnChoose);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::HERO_ACCESSORY_WEAR.id));
    own.UpdateHeroAccesory({.accessorys = {{1, 1900001, 1, 1}, {2, 1900001, 1, 1}, {3, 1900004, 1, 1}},
                            .wear_infos = {{.hero_id = sorceress, .site_wear_infos = {{0, 2}}}}});
    page.UpdateInfo(sorceress);
    EXPECT_FALSE(page.bag->btnChoose->Interactable()) << "another press would take it off again";

    EXPECT_TRUE(page.accessoriesUI->items[0]->choose_gob.Active());

    const auto last = [&] { return RowsIn<WearableRow>(page.bag->Object()).at(2); };
    Press(page.bag->take_off_button);
    Press(last()->row_button);
    own.UpdateHeroAccesory({.accessorys = {{1, 1900001, 1, 1}, {2, 1900001, 1, 1}, {3, 1900004, 1, 1}}});
    page.UpdateInfo(sorceress);
    runtime.Frame();
    EXPECT_TRUE(last()->choose_gob.Active()) << "he has chosen it before the answer came";

    page.Open(stranger);
    EXPECT_FALSE(page.bag->btnChoose->Interactable()) << "he hasn't joined";
    EXPECT_FALSE(page.bag->take_off_button->Visible());
    EXPECT_FALSE(page.accessoriesUI->items[0]->choose_gob.Active());
}

// One of them is a dragon, whose page shows and changes what the hero himself wears.
TEST_F(WearingTest, AHeroWearsTheSameInEachForm) {
    constexpr int32_t himself = 603200, dragon = 610200;
    Store<HeroCollection>().gve_card_package[himself].count = -1;
    own.UpdateHeroAccesory({.accessorys = {{1, 1900001, 1, 1}},
                            .wear_infos = {{.hero_id = himself, .site_wear_infos = {{0, 1}}}}});
    auto& accessories = Make<HeroStrengthenUI>();
    accessories.Open(dragon);
    EXPECT_TRUE(accessories.bag->take_off_button.Active());
    runtime.Frame();
    EXPECT_TRUE(RowsIn<WearableRow>(accessories.bag->Object()).at(0)->choose_gob.Active());
}

TEST_F(WearingTest, ThePieceBeforeCanBeChosenAgainBeforeTheAnswer) {
    auto& bag = Make<WearingBag>();
    const auto wear = [&](int32_t id) {
        bag.Show({{.id = 1}, {.id = 2}, {.id = 3}}, {.hero = wearer, .worn = id, .is_open = true});
        runtime.Frame();
        return RowsIn<WearableRow>(bag.Object()).at(1);
    };
    Press(wear(2)->row_button);
    EXPECT_TRUE(wear(3)->choose_gob.Active());
}

TEST_F(WearingTest, NothingIsOfferedForTheNextPlaceThatIsBeingPutOn) {
    auto& bag = Make<WearingBag>();
    bag.wear = [](int32_t) {};
    const auto open = [&](int32_t site) {
        bag.Show({{.id = 1}, {.id = 2}}, {.hero = wearer, .site = site, .is_open = true});
        runtime.Frame();
        return RowsIn<WearableRow>(bag.Object());
    };
    EXPECT_TRUE(open(1).at(0)->choose_gob.Active());
    Press(bag.btnChoose);
    EXPECT_TRUE(open(2).at(1)->choose_gob.Active());

    bag.Show({{.id = 1, .wearer = wearer}}, {.hero = wearer, .site = 1, .worn = 1, .is_open = true});
    Press(bag.take_off_button);
    EXPECT_TRUE(open(2).at(0)->choose_gob.Active()) << "nobody wears it any more";
}

TEST_F(WearingTest, WhoHasNoAccessoryIsAskedWhetherToDrawOne) {
    LoadScene("main");
    own.UpdateHeroAccesory({});
    auto& page = Make<HeroStrengthenUI>();
    page.Open(sorceress);
    Press(page.accessoriesUI->items[0]->btn_click);
    const MainSceneCanvasUI& hall = *MainSceneCanvasUI::Instance();
    EXPECT_FALSE(hall.confirmUI.Active()) << "only scripts have draws";
    const RunningTestScripts scripts;
    std::string state;
    Hear(EVENT_DEFINE::SET_GAME_STATE,
         Callback<void(const std::string&)>([&](const std::string& to) { state = to; }));
    Press(page.accessoriesUI->items[0]->btn_click);
    ASSERT_TRUE(hall.confirmUI.Active());
    Press(hall.confirmUI->btn_confirm);
    EXPECT_EQ(state, "GAME_STATE_UPGACHA");
}

TEST_F(WearingTest, WingsThatNobodyWearsAreOfferedFirst) {
    own.UpdateWing({.wing_stamp_map = {{1, {.stamp_config_id = 1, .quality = 1}}},
                    .wing_inlay_map = {{2400001, {2400001, 1, wearer}}, {2400002, {2400002, 1, 0}}}});
    HeroWingUI& window = Make<HeroWingUI>();
    window.Open(sorceress);
    sent.clear();
    Press(window.bag->btnChoose);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::HERO_WING_WEAR.id));
    window.Open(stranger);
    EXPECT_FALSE(window.bag->btnChoose->Interactable()) << "he hasn't joined";
}

TEST_F(WearingTest, AWingTellsItsBonusOnlyWhereItCounts) {
    constexpr int32_t for_legends = 2400003;
    own.UpdateWing({.wing_stamp_map = {{3, {.stamp_config_id = 3, .quality = 1}}},
                    .wing_inlay_map = {{for_legends, {for_legends, 3, 0}}}});
    HeroWingUI& window = Make<HeroWingUI>();
    const auto told = [&](int32_t hero) {
        window.Open(hero);
        runtime.Frame();
        return window.bag->thingListAdapter->Data->at(0).thing.desc;
    };
    constexpr int32_t legend = stranger;
    EXPECT_EQ(told(legend), "攻击 +20  技能伤害 +5%");
    EXPECT_EQ(told(sorceress), "好看，但只给传说英雄加成");
}

TEST_F(WearingTest, RunesAreAskedForAsLongAsOneIsMissing) {
    auto& page = Make<HeroRuneWearingUI>();
    Store<UserCurrentDBVO>().level = 1;
    sent.clear();
    page.Open(wearer);
    EXPECT_TRUE(sent.empty()) << "no place is open";
    EXPECT_EQ(HeroRuneWearingUI::GetMaxRuneSiteNum(), 0);
    EXPECT_FALSE(page.bag->btnChoose->Interactable());
    Store<UserCurrentDBVO>().level = 2;
    page.Open(wearer);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::PACKAGE_RUNE_SYNC.id));
    EXPECT_TRUE(page.bag->btnChoose->Interactable());
    Store<Backpack>().UpdatePackageHeroRune({.rune_map = {{1, {.level = 1, .buffs = {2101, 9}}}},
                                             .hero_rune_map = {{wearer, {.site_map = {{1, 1}}}}}});
    sent.clear();
    page.Open(wearer);
    EXPECT_TRUE(sent.empty());
    EXPECT_EQ(page.runeCells[0]->level->Value(), "") << "no star yet";
    EXPECT_EQ(page.runeCells[0]->tempProperty[0]->property->Value(), "攻击 +40");
    EXPECT_EQ(page.runeCells[0]->tempProperty[1]->property->Value(), "未知属性");
}

TEST_F(WearingTest, BuffsOfOneStyleAreToldTogether) {
    const EquipTagPropertyPair key(2, {7, 3}, 1);
    EXPECT_EQ(key, EquipTagPropertyPair(2, {3, 7}, 5));
    EXPECT_FALSE(key == EquipTagPropertyPair(1, {3, 7}, 1));
    EXPECT_EQ(TagPropertyToDesc(key, 5), "") << "an unknown buff";
}

}  // namespace
}  // namespace game
