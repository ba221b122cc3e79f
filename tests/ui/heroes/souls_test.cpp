#include <gmock/gmock.h>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/trials/hear.h"
#include "engine/templates/view_template.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "tests/ui/screen_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/base/page_window.h"
#include "ui/heroes/quality/hero_quick_quality_up_ui.h"
#include "ui/heroes/souls/hero_soul_buff_refine_ui.h"
#include "ui/heroes/souls/hero_soul_prices.h"
#include "ui/heroes/souls/hero_soul_rank_ui.h"
#include "ui/heroes/souls/hero_soul_ui.h"
#include "ui/heroes/souls/soul_events.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

constexpr int32_t lion = 602000, crystal = 100419, lock_stone = 100420, incense = 100421;

class SoulsTest : public ScreenTest {
  protected:
    SoulsTest() {
        Own({{crystal, 30}, {lock_stone, 3}, {incense, 1}});
        heroes.gve_card_package[lion].level = 4;
        SetPlaces({.unlock = 0b11, .buffs = {{101, 15'000, 100}, {102, 25'000, 300}}});
    }
    ~SoulsTest() override { heroes.all_hero_list = season_; }

    void Own(const std::vector<std::pair<int32_t, int32_t>>& items) {
        S2C_BasePackage package;
        for (const auto& [id, count] : items)
            package.item_package.push_back({.id = std::to_string(id), .pid = id, .num = count});
        Store<Backpack>().UpdatePackageBase(package);
    }
    void SetPlaces(const S2C_HeroSoulInfoItem& places) {
        heroes.UpdateHeroSoulInfo(lion, {.pos_map = {{0, places}}});
        EVENT_DEFINE::HERO_SOUL_REFRESH_DATA.Raise();
    }
    HeroSoulUI& Open() {
        auto& page = engine::MakeView<HeroSoulUI>(SceneObject::Make("page", root));
        page.Open(lion);
        runtime.Frame();
        sent.clear();
        return page;
    }

    HeroCollection& heroes = Store<HeroCollection>();

  private:
    const std::vector<int32_t> season_ = heroes.all_hero_list;
};

TEST_F(SoulsTest, TheFireTakesWhatIsNotKept) {
    HeroSoulUI& page = Open();
    HeroSoulInfoUI& soul = *page.soulInfoUI;
    EXPECT_EQ(page.GetCurrentSoulIndex(), 0);
    EXPECT_FALSE(page.items[0]->lock_gob.Active()) << "the fifth level opens it";
    EXPECT_TRUE(page.items[1]->lock_gob.Active());
    const auto* closed = RowIn<HeroSoulBuffItem>(
        soul.Object(), [](const HeroSoulBuffItem& row) { return !row.unlock_text->Value().empty(); });
    ASSERT_TRUE(closed);
    EXPECT_TRUE(closed->unlock_text->Visible()) << "what opens it is told";
    Press(soul.btn_refine);
    Press(soul.btn_refine);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::HERO_SOUL_REFINE.id)) << "once until it's answered";
    SetPlaces({.unlock = 0b111, .buffs = {{101, 15'000, 900}, {102, 25'000, 300}}});
    game::Hear(S2C_MESSAGE_TYPE::HERO_SOUL_REFINE, {.hero_id = lion});
    runtime.Frame();
    EXPECT_FALSE(soul.btn_disrefine.Active()) << "it would take the next press";
    Press(soul.btn_refine);
    EXPECT_EQ(sent.size(), 2u);
}

TEST_F(SoulsTest, NothingBurnsWhenAllIsKept) {
    SetPlaces({.unlock = 0b11, .lock_info = 0b11, .buffs = {{101, 15'000, 100}, {102, 25'000, 300}}});
    HeroSoulUI& page = Open();
    EXPECT_TRUE(page.soulInfoUI->IsLock(1));
    Press(page.soulInfoUI->btn_refine);
    EXPECT_THAT(sent, IsEmpty());

    Own({{crystal, 30}, {lock_stone, 1}});
    EXPECT_FALSE(page.soulInfoUI->btn_refine->Interactable()) << "two places cost two stones";
    EXPECT_TRUE(page.soulInfoUI->btn_disrefine->Visible());
}

TEST_F(SoulsTest, ASlowAnswerTakesNothingFromWhatIsKept) {
    HeroSoulInfoUI& soul = *Open().soulInfoUI;
    soul.LockBuff(true, 0);
    soul.LockBuff(true, 1);
    const auto keep = [this](int32_t kept) {
        SetPlaces({.unlock = 0b11, .lock_info = kept, .buffs = {{101, 15'000, 100}, {102, 25'000, 300}}});
    };
    const auto answer = [&](int32_t kept) {
        keep(kept);
        game::Hear(S2C_MESSAGE_TYPE::HERO_SOUL_LOCK, {.hero_id = lion});
    };
    answer(0b01);
    EXPECT_TRUE(soul.IsLock(1)) << "the fire would take it";
    answer(0b11);
    EXPECT_TRUE(soul.IsLock(0) && soul.IsLock(1));
    keep(0b10);
    EXPECT_FALSE(soul.IsLock(0)) << "nothing else is on its way";
}

TEST_F(SoulsTest, AClosedSoulCanBeBought) {
    HeroSoulUI& page = Open();
    Press(page.items[1]->btn_choose);
    EXPECT_EQ(page.GetCurrentSoulIndex(), 1);
    EXPECT_FALSE(page.soulInfoUI->btn_refine->Visible());
    EXPECT_TRUE(page.soulInfoUI->btn_unlock_soul->Visible());
}

// Seven are missing; five are sold at once.
TEST_F(SoulsTest, WhatIsMissingIsBoughtWhole) {
    auto& shop = engine::MakeView<HeroSoulItemBuyUI>(SceneObject::Make("shop", root));
    int bought = 0;
    shop.Open({{crystal, 7}}, Callback<void()>([&] { ++bought; }));
    runtime.Frame();
    EXPECT_EQ(shop.cost_1_item->count_text->Value(), "10");
    EXPECT_EQ(shop.cost_2_item->count_text->Value(), "400");
    EVENT_DEFINE::BUY_RESOURCE_SUCCESS.Raise();
    EXPECT_THAT(sent, IsEmpty()) << "another screen had asked for it";
    Press(shop.confirm_button);
    Press(shop.confirm_button);
    shop.Close();
    shop.Open({{crystal, 7}});
    Press(shop.confirm_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::BUY_ITEM.id)) << "they are on their way";
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_FALSE(shop.Object().Active()) << "they would be paid twice";
}

// It stayed closed when something was missing that isn't sold, and belongs to that page no more.
TEST_F(SoulsTest, TheShopStaysOpenForWhoOpensItNext) {
    auto& shop = engine::MakeView<HeroSoulItemBuyUI>(SceneObject::Make("shop", root));
    HeroSoulUI& page = Open();
    shop.Object().SetActive(false);
    PageWindow::On(&shop)->BelongTo(page);
    page.Object().SetActive(false);
    shop.Open({{crystal, 7}});
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_TRUE(shop.Object().Active());
}

TEST_F(SoulsTest, OnlyRedBuffsArePurified) {
    SetPlaces({.unlock = 0b111, .buffs = {{105, 59'000, 990}, {102, 25'000, 300}, {205, 48'000, 1000}}});
    auto& window = engine::MakeView<HeroSoulBuffRefineUI>(SceneObject::Make("window", root));
    window.Open(lion, 0);
    EXPECT_EQ(RowsIn<HeroSoulBuffRefineItem>(window.Object()).at(0)->buff_desc_text->Value(), "伤害 +5.9%");
    sent.clear();
    Own({{crystal, 30}});
    window.ChooseBuff(1);
    Press(window.refine_button);
    EXPECT_THAT(sent, IsEmpty());
    window.ChooseBuff(2);
    EXPECT_FALSE(window.refine_button->Visible()) << "none is better";
    EXPECT_TRUE(window.full_score_gob.Active());
    window.ChooseBuff(0);
    Press(window.refine_button);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::HERO_SOUL_PURIFY.id));
    // The answer was lost; after that, all souls are told anew.
    SetPlaces({.unlock = 0b111, .buffs = {{105, 60'000, 1000}, {102, 25'000, 300}, {205, 48'000, 1000}}});
    EXPECT_FALSE(window.refine_button->Visible());
    const auto* better = RowIn<HeroSoulBuffRefineItem>(
        window.Object(), [](const HeroSoulBuffRefineItem& row) { return row.rune_effect.Active(); });
    ASSERT_TRUE(better) << "it shines";
    EXPECT_EQ(better->add_score_text->Value(), "+10");
}

TEST_F(SoulsTest, ARankingIsThatOfOneHero) {
    auto& ranks = engine::MakeView<HeroSoulRankUI>(SceneObject::Make("ranks", root));
    const auto rows = [&] {
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return ranks.rankListAdapter->GetItemsCount();
    };
    ranks.Open(lion);
    game::Hear(S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_RANK,
               {.rank_list = {{.session_id = 5}, {.session_id = 6}}});
    EXPECT_EQ(rows(), 2);
    ranks.Close();
    ranks.Open(600300);
    EXPECT_EQ(rows(), 0);
    EXPECT_FALSE(ranks.self_rank_item.Active());
}

TEST_F(SoulsTest, ASoulOfAnotherPlayerTellsWhatItsPlacesAdd) {
    auto& detail = engine::MakeView<HeroSoulRankDetailUI>(SceneObject::Make("detail", root));
    detail.Open(5, lion);
    EXPECT_FALSE(detail.items[0].Active()) << "it would have a padlock until the answer";
    game::Hear(S2C_MESSAGE_TYPE::HERO_SOUL_PURIFY_DETAIL,
               {.hero_info = {.hero_id = lion},
                .hero_soul = {.pos_map = {{0,
                                           {.unlock = 0b1111,
                                            .buffs = {{101, 15'000, 100},
                                                      {102, 25'000, 300},
                                                      {103, 35'000, 500},
                                                      {104, 45'000, 700}}}}},
                              .slot_unlock = 1}});
    EXPECT_EQ(detail.base_buff_text->Value(), "全属性 +30") << "open places add to it";
    EXPECT_EQ(detail.items[0]->base_buff_text->Value(), "全属性 +10") << "what it gives by itself";
}

// Only rare ones whom the player has can be raised at once; the best come first.
TEST_F(SoulsTest, WhoCanRiseAtOnce) {
    constexpr int32_t sorceress = 601900, archer = 602800, stranger = 600300;
    heroes.all_hero_list = {archer, stranger, sorceress, lion};
    heroes.gve_card_package[lion].level = 0;
    EXPECT_THAT(HeroQualityUpAddHeroUI::Heroes(), ElementsAre(sorceress, lion));
    heroes.gve_card_package[lion].quality = 1;
    EXPECT_THAT(HeroQualityUpAddHeroUI::Heroes(), ElementsAre(lion, sorceress));
}

}  // namespace
}  // namespace game
