#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/trials/hear.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/stone_config_manager.h"
#include "engine/templates/view_template.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/skins/hero_show_ui.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/heroes/skins/skin_shop_item.h"
#include "ui/heroes/team_info_pop.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

constexpr int32_t mage = 602900, other_robe = 602901, archer_skin = 602801;

class SkinsTest : public ScreenTest {
  protected:
    SkinsTest() { heroes.heroStateInfo = {}; }
    ~SkinsTest() override { heroes = HeroCollection(); }

    HeroCollection& heroes = Store<HeroCollection>();
};

// Where he is to be had, the server tells; the settings allow no other ways in the sample content.
TEST_F(SkinsTest, WaysToAHeroDependOnTheSeason) {
    constexpr int32_t orange = 601900;  // whom nothing brings, as new players have him
    NewHeroStateInfo& state = heroes.heroStateInfo;
    EXPECT_THAT(SkinWays::To(archer_skin).jumps, ElementsAre(1)) << "whatever the settings say";
    EXPECT_THAT(SkinWays::To(orange).jumps, IsEmpty());
    state.ordinary_hero_list = {orange};
    EXPECT_THAT(SkinWays::To(orange).jumps, IsEmpty()) << "not allowed";
    state.activity_hero_list = {orange};
    EXPECT_TRUE(SkinWays::To(orange).is_in_activity);
    state.up_hero_list = {orange};
    EXPECT_FALSE(SkinWays::To(orange).is_in_activity);

    state = {};
    const auto seconds = static_cast<int32_t>(now / 1000);
    for (const auto& [left, days] : {std::pair(90'000, 1), {86'399, 0}}) {
        state.next_hero_dict[orange] = seconds + left;
        EXPECT_EQ(SkinWays::To(orange).days, days);
    }
}

TEST_F(SkinsTest, EveryHeroWhomANewPlayerLacksHasAWay) {
    std::vector<int32_t> without;
    for (const auto& [id, hero] : HeroConfigManager::Instance().GetHeroDict()) {
        if (hero.is_show_card == 1 && SkinWays::To(id).jumps.empty()) without.push_back(id);
    }
    EXPECT_THAT(without,
                UnorderedElementsAre(601900, 602000, 602800, 602900, 603500, 603600, 604000, 604100, 604300));
}

TEST_F(SkinsTest, ASkinIsLookedAtAndThenWorn) {
    auto& handbook = engine::MakeView<HeroHandbookUI>(SceneObject::Make("view", root));
    heroes.all_hero_list = {mage};
    handbook.Open(mage);
    handbook.OnOpenHeroInfo(mage, HeroPages::attributes);
    runtime.Frame();
    HeroInfoPopUI& window = *handbook.heroInfoPopUI;
    HeroSkinUI& skins = *window.heroSkinUI;
    EXPECT_EQ(skins.skinListAdapter->GetItemsCount(), 2);
    EXPECT_FALSE(skins.btn_use->Visible()) << "he wears it";

    EVENT_DEFINE::UPDATE_CHOOSE_SKIN.Raise(1);
    EXPECT_EQ(window.GetSelectHeroId(), other_robe);
    EXPECT_EQ(window.heroChangeUI->current_hero_id, other_robe);
    sent.clear();
    Press(skins.btn_use);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::SKIN_WEAR.id));

    heroes.gve_card_package[mage].wear_skin_id = other_robe;
    EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK.Raise();
    EXPECT_FALSE(skins.btn_use->Visible());
    EXPECT_EQ(window.heroChangeUI->current_hero_id, other_robe);
    const std::vector<SkinItem*> items = RowsIn<SkinItem>(*skins.skin_gob);
    ASSERT_EQ(items.size(), 2u);
    EXPECT_FALSE(items[0]->obj_is_used.Active());
    EXPECT_TRUE(items[1]->obj_is_used.Active());

    for (const int32_t page : {HeroPages::quality, HeroPages::attributes}) {
        window.SetPage(page);
        EXPECT_EQ(skins.skin_gob.Active(), page == HeroPages::attributes);
    }
}

TEST_F(SkinsTest, TheFormThatIsSeenIsAdmired) {
    constexpr int32_t guard = 603200;  // and a dragon
    LoadScene("main");
    auto& handbook = engine::MakeView<HeroHandbookUI>(SceneObject::Make("view", root));
    heroes.all_hero_list = {guard};
    handbook.Open(guard);
    handbook.OnOpenHeroInfo(guard, HeroPages::attributes);
    runtime.Frame();
    HeroInfoPopUI& window = *handbook.heroInfoPopUI;
    const auto admired = [] { return HallScreens::Held<HeroShowUI>(); };
    for (const std::string_view form : {"风眼真龙", "风眼龙卫"}) {
        window.heroChangeUI->btn_change->clicked.Raise();
        window.heroSkinUI->show_hero_button->clicked.Raise();
        ASSERT_TRUE(Wait([&] { return admired().Active(); }));
        EXPECT_THAT(admired()->hero_name->Value(), EndsWith(form));
        admired()->Close();
    }
}

TEST_F(SkinsTest, WhatIsTrueOfASkinThatHeHasntPutOnIsTold) {
    auto& skins = engine::MakeView<HeroSkinUI>(SceneObject::Make("view", root));
    heroes.gve_card_package = {};
    heroes.gve_card_skin_list = {archer_skin};
    skins.Show(archer_skin);
    EXPECT_EQ(skins.state_text->Value(), "已收好，等他加入") << "it has come before its hero";
    EXPECT_FALSE(skins.btn_use->Visible());
    heroes.gve_card_package[archer_skin].count = 2;
    skins.Show(archer_skin);
    EXPECT_EQ(skins.state_text->Value(), "试用 2 场");
    EXPECT_TRUE(skins.btn_use->Visible());
}

TEST_F(SkinsTest, WhoHasTheWholePriceCanBuy) {
    constexpr int32_t robe = 604301, price = 280;
    auto& skins = engine::MakeView<HeroSkinUI>(SceneObject::Make("view", root));
    skins.Show(robe);
    EXPECT_TRUE(skins.btn_get->Visible());
    auto& shop = engine::MakeView<SkinBuyUI>(SceneObject::Make("shop", root));
    int64_t& jade = Store<UserCurrentDBVO>().resources[1];
    for (const int64_t missing : {1, 0}) {
        jade = price - missing;
        shop.Open(robe);
        EXPECT_EQ(shop.btn_buy->Interactable(), missing == 0);
    }
    sent.clear();
    Press(shop.btn_buy);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY.id));
    shop.Close();
    shop.Open(other_robe);
    game::Hear(S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY);
    EXPECT_TRUE(shop.Object().Active()) << "it's about the first one";
    shop.Open(robe);
    WaitForNextTap();
    Press(shop.btn_buy);
    shop.Open(other_robe);
    shop.Open(robe);
    game::Hear(S2C_MESSAGE_TYPE::GVE_SHOP_SKIN_BUY);
    EXPECT_FALSE(shop.Object().Active()) << "he would pay for it again";
}

TEST_F(SkinsTest, EveryHeroHasAStone) {
    for (const auto& [id, hero] : HeroConfigManager::Instance().GetHeroDict()) {
        if (hero.is_show_card == 1)
            EXPECT_TRUE(StoneConfigManager::Instance().TryGetStoneVOByHeroId(id)) << id;
    }
}

TEST_F(SkinsTest, AStoneLeadsIntoTheTrialOfItsHero) {
    Store<FunctionOpening>().function_off.emplace();
    std::string state;
    Hear(EVENT_DEFINE::SET_GAME_STATE,
         Callback<void(const std::string&)>([&](const std::string& to) { state = to; }));
    auto& skins = engine::MakeView<HeroSkinUI>(SceneObject::Make("view", root));
    skins.Show(other_robe);
    EXPECT_FALSE(skins.hero_stone_button.Active()) << "the trials open at the fourth level";
    Store<UserCurrentDBVO>().level = 4;
    skins.Show(other_robe);
    ASSERT_TRUE(skins.hero_stone_button.Active());
    skins.hero_stone_button->clicked.Raise();
    EXPECT_EQ(state, "GAME_STATE_STONE_PREPARE");
    EXPECT_EQ(BattleReadyManager::Instance().stone_hero_id, mage);
}

TEST_F(SkinsTest, APlaceWithoutASkinStaysEmpty) {
    auto& item = engine::MakeView<SkinItem>(SceneObject::Make("skin", root));
    for (const int32_t skin : {mage, -1}) {
        item.SetData({.skin_id = skin});
        EVENT_DEFINE::UPDATE_HERO_SHOW_ICON.Raise(mage);
        EXPECT_EQ(item.obj_skin.Active(), skin == mage);
    }
}

TEST_F(SkinsTest, OneOfThoseOnSaleIsLookedAt) {
    std::vector<SkinShopItem*> items;
    heroes.gve_card_package[604300].count = -1;
    heroes.gve_card_package[604300].have_skin_map[604301] = 1;
    for (const int32_t skin : {604301, 602001}) {
        items.push_back(&engine::MakeView<SkinShopItem>(SceneObject::Make("skin", root)));
        items.back()->SetData({.skin_id = skin, .choose_skin_id = 604301});
    }
    EXPECT_TRUE(items[0]->buy_gob.Active()) << "he has it";
    EXPECT_FALSE(items[0]->price_gob.Active());
    EXPECT_FALSE(items[1]->buy_gob.Active());
    EXPECT_EQ(items[1]->origin_price_text->Value(), "原价 680");
    items[1]->btn_choose->clicked.Raise();
    EXPECT_FALSE(items[0]->choose_gob.Active());
    EXPECT_TRUE(items[1]->choose_gob.Active());
}

// Three presses lead back to the first one, and each form is told of once.
TEST_F(SkinsTest, OnlyThoseAreOnSaleThatHeLacks) {
    heroes.gve_card_package = {};
    EXPECT_THAT(SkinBuyUI::OnSale(), ElementsAre(604101, 604301, 602001));
    heroes.gve_card_package[602000].count = heroes.gve_card_package[604300].count = -1;
    heroes.gve_card_package[604300].have_skin_map[604301] = 1;
    EXPECT_THAT(SkinBuyUI::OnSale(), ElementsAre(602001, 604101)) << "his own hero comes first";
}

TEST_F(SkinsTest, AHeroGoesThroughHisForms) {
    HeroConfigVO table;
    table.hero.Add(mage).hero_config_id = mage;
    for (const int32_t form : {mage, other_robe, archer_skin}) {
        SkinDataVO& skin = table.skin_list.Add();
        skin.skin_id = form;
        skin.hero_config_id = mage;
        if (form == mage) skin.change_heros = {mage, other_robe, archer_skin};
    }
    ASSERT_TRUE(ReplaceTable<HeroConfigManager>(table));
    auto& shown = engine::MakeView<HeroChangeUI>(SceneObject::Make("hero", root));
    std::vector<int32_t> told;
    shown.SetHero(mage, Callback<void(int32_t)>([&](int32_t form) { told.push_back(form); }));
    EXPECT_TRUE(shown.IsHasChange());
    for (int presses = 0; presses < 3; ++presses) shown.btn_change->clicked.Raise();
    EXPECT_THAT(told, ElementsAre(mage, other_robe, archer_skin, mage));
    shown.SetHero(archer_skin);
    EXPECT_FALSE(shown.IsHasChange());
    EXPECT_FALSE(shown.btn_change->Object().Active());
}

// A bond may need a hero in a certain skin.
TEST_F(SkinsTest, ASkinIsInABondWhileItIsWorn) {
    constexpr int32_t archer = 602800;
    HeroConfigVO table;
    table.hero.Add(archer).fetters_id = {"robes"};
    table.hero.Add(mage).hero_config_id = mage;
    for (const auto& [id, hero] : {std::pair(archer, archer), {mage, mage}, {other_robe, mage}}) {
        SkinDataVO& skin = table.skin_list.Add();
        skin.skin_id = id;
        skin.hero_config_id = hero;
    }
    table.fetters.Add("robes").hero_compose = {archer, other_robe};
    ASSERT_TRUE(ReplaceTable<HeroConfigManager>(table));
    const auto present = [] {
        return TeamInfoPop::BondsOf({archer}, [](const Bond&) { return true; })[0].present;
    };
    EXPECT_THAT(present(), ElementsAre(archer));
    heroes.gve_card_package[mage].wear_skin_id = other_robe;
    EXPECT_THAT(present(), ElementsAre(archer, other_robe));
}

}  // namespace
}  // namespace game
