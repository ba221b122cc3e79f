#include "app/states/way_back.h"

#include "app/scripts/script_events.h"
#include "app/states/state_events.h"
#include "tests/app/road/client_test.h"
#include "tests/ui/seen_rows.h"
#include "ui/battle_pass/battle_pass_ui.h"
#include "ui/friends/friend_ui.h"
#include "ui/heroes/handbook/hero_handbook_ui.h"
#include "ui/heroes/handbook/look_at_hero.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/home/home_events.h"
#include "ui/home/home_main_ui.h"
#include "ui/main/hall_events.h"
#include "ui/payment/vip_shop_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/team_preparation/presets/prepare_for_war_ui.h"

namespace game {
namespace {

class WayBackTest : public ClientTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
    template <class Screen>
    bool Sees(const char* state) {
        return Await([&] { return IsThere(state) && HallScreens::Held<Screen>().Active(); });
    }
    void LookAtShop() {
        EVENT_DEFINE::OPEN_SHOP_UI.Raise();
        ASSERT_TRUE(Sees<VipShopUI>("GAME_STATE_MAIN_SHOP"));
        EVENT_DEFINE::YVK_STATE_BACK.Raise();
    }
};

TEST_F(WayBackTest, NobodyGoesInCirclesBetweenAPageAndTheShop) {
    constexpr const char* page = "GAME_STATE_INDIVIDUAL_MAIN_PAGE";
    Game::Instance()->SetState(page);
    ASSERT_TRUE(Sees<IndividualMainPageUI>(page));
    ASSERT_NO_FATAL_FAILURE(LookAtShop());
    ASSERT_TRUE(Sees<IndividualMainPageUI>(page));
    Touch(HallScreens::Held<IndividualMainPageUI>()->btn_back);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

TEST_F(WayBackTest, ThePreparationLeadsBackToWhereItWasOpened) {
    constexpr const char *preparation = "GAME_STATE_BAN_POOL", *home = "GAME_STATE_HOME";
    for (const char* from : {"GAME_STATE_MAIN", home}) {
        Game::Instance()->SetState(from);
        ASSERT_TRUE(Await([&] { return IsThere(from); }));
        Game::Instance()->SetState(preparation);
        ASSERT_TRUE(Sees<PrepareForWarUI_V2>(preparation));
        Touch(HallScreens::Held<PrepareForWarUI_V2>()->close);
        ASSERT_TRUE(Await([&] { return IsThere(from); }));
    }
    ASSERT_TRUE(Sees<HomeMainUI>(home));
    EVENT_DEFINE::HOME_TO_BACK_OTHER.Raise();
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

TEST_F(WayBackTest, WhatWasChosenStillIs) {
    constexpr const char *handbook = "GAME_STATE_HAND_BOOK", *friends = "GAME_STATE_FRIEND";
    constexpr int32_t hero = 603600;
    Game::Instance()->SetState(handbook, {int32_t{hero}});
    ASSERT_TRUE(Sees<HeroHandbookUI>(handbook));
    ASSERT_EQ(HallScreens::Held<HeroHandbookUI>()->Chosen(), hero);
    ASSERT_NO_FATAL_FAILURE(LookAtShop());
    ASSERT_TRUE(Sees<HeroHandbookUI>(handbook));
    EXPECT_EQ(HallScreens::Held<HeroHandbookUI>()->Chosen(), hero);

    Game::Instance()->SetState(friends, {int32_t{FriendUI::applications}});
    ASSERT_TRUE(Sees<FriendUI>(friends));
    EVENT_DEFINE::INDIVIDUA_GOTO_HOME.Raise(90001, -1);
    ASSERT_TRUE(Sees<HomeMainUI>("GAME_STATE_HOME"));
    EVENT_DEFINE::HOME_TO_BACK_OTHER.Raise();
    ASSERT_TRUE(Sees<FriendUI>(friends));
    EXPECT_EQ(HallScreens::Held<FriendUI>()->GetCurrentPage(), FriendUI::applications);
}

// A hero tells where he is to be had, and that place what it costs.
TEST_F(WayBackTest, OnlyTheShopLeadsBackToThePageBehindIt) {
    constexpr const char* pass = "GAME_STATE_BATTLE_PASS";
    LookAtHero(603600);
    ASSERT_TRUE(Sees<HeroHandbookUI>("GAME_STATE_HAND_BOOK"));
    EVENT_DEFINE::SET_GAME_STATE.Raise(pass);
    ASSERT_TRUE(Sees<BattlePassUI>(pass));
    ASSERT_NO_FATAL_FAILURE(LookAtShop());
    ASSERT_TRUE(Sees<BattlePassUI>(pass));
    Touch(HallScreens::Held<BattlePassUI>()->close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// The shop that opens over a page leads to that page, too.
TEST_F(WayBackTest, AWindowThatLeadsToThePageBelowItCloses) {
    constexpr const char *handbook = "GAME_STATE_HAND_BOOK", *pass = "GAME_STATE_BATTLE_PASS";
    const auto shop = [] { return HallScreens::Held<VipShopUI>(); };
    const auto open_shop = [&] {
        VipShopUI::OpenHere();
        return Await([&] { return shop().Active(); });
    };
    Game::Instance()->SetState(pass);
    ASSERT_TRUE(Sees<BattlePassUI>(pass));
    ASSERT_TRUE(open_shop());
    Touch(shop()->vipShopBuyUI->crowns_button);
    EXPECT_TRUE(Await([&] { return !shop().Active(); }));
    EXPECT_TRUE(Sees<BattlePassUI>(pass));

    Game::Instance()->SetState(handbook);
    ASSERT_TRUE(Sees<HeroHandbookUI>(handbook));
    ASSERT_TRUE(open_shop());
    Touch(shop()->vipShopBuyUI->skins_button);
    EXPECT_TRUE(Await([&] { return !shop().Active(); }));
    const auto& hero = HallScreens::Held<HeroHandbookUI>()->heroInfoPopUI;
    EXPECT_TRUE(hero.Active());
    EXPECT_EQ(hero->GetSelectHeroId(), SkinBuyUI::OnSale().front());
}

// Who buys stamina in the shop, and has too little for it, is sent to the shop.
TEST_F(WayBackTest, TheShopStaysWhenItLeadsToItself) {
    Game::Instance()->SetState("GAME_STATE_SHOP");
    ASSERT_TRUE(Sees<VipShopUI>("GAME_STATE_SHOP"));
    Touch(HallScreens::Held<VipShopUI>()->vipShopBuyUI->stamina_button);
    EXPECT_TRUE(RowIn<Text>(MainSceneCanvasUI::Instance()->tipUI->Object(), [](const Text& tip) {
        return tip.Value() == "4 级开启守护远征";
    })) << "nobody buys what he can't use yet";
    BuyEnergyUI::Offer(true);
    ASSERT_TRUE(Await([] { return HallScreens::Held<BuyEnergyUI>().Active(); }));
    VipShopUI::OpenHere();
    EXPECT_FALSE(HallScreens::Held<BuyEnergyUI>().Active());
    // What comes with a noble level is on another page.
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise("GAME_STATE_MAIN_SHOP", int32_t{VipShopUI::NOBLE});
    EXPECT_TRUE(Await([&] {
        return IsThere("GAME_STATE_MAIN_SHOP") && HallScreens::Held<VipShopUI>()->noblePrivilegeUI.Active();
    }));
    // So does what tells where to get the currency.
    for (int press = 0; press < 2; ++press) {
        EVENT_DEFINE::OPEN_SHOP_UI.Raise();
        ASSERT_TRUE(Sees<VipShopUI>("GAME_STATE_MAIN_SHOP"));
    }
    Touch(HallScreens::Held<VipShopUI>()->btn_close);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); })) << "it closes at once";
}

}  // namespace
}  // namespace game
