// What is bought comes once, whatever happens to the connection.
#include "app/payment/recharge_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/story_db_manager.h"
#include "app/stores/store.h"
#include "config/constants/system_config_id.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/ui/pointer.h"
#include "net/messages/account.h"
#include "net/messages/developer.h"
#include "net/messages/draws.h"
#include "net/messages/gve.h"
#include "net/messages/items.h"
#include "net/messages/recharge.h"
#include "net/messages/story.h"
#include "tests/app/road/troubled_test.h"
#include "ui/backpack/backpack_ui.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/payment/confirm_order_ui.h"
#include "ui/payment/vip_shop_ui.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_tips.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {
namespace {

class PurchaseTest : public TroubledTest {
  protected:
    void SetUp() override {
        Server::ReplaceForTest(nullptr, [] { return now; });
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
    }
    // As soon as nothing lies over it any more, as while the connection comes back.
    void TapOn(const engine::Component& widget) {
        const engine::Vec2 place = engine::Area::Of(widget.Object())->ScreenRect().Center();
        EXPECT_TRUE(Await([&] { return engine::Pointer::HitOf(widget.Object(), place) != nullptr; }));
        TapCalmly(place);
    }
    static Widget<ConfirmOrderUI> Order() { return HallScreens::Held<ConfirmOrderUI>(); }
    // A moment later than what was meant for the press before.
    void Confirm() {
        now += 3000;
        TapOn(*Order()->confirmBtn);
    }
    int64_t Silver() const { return Store<UserCurrentDBVO>().resources.at(0); }
    int64_t Jade() const { return Store<UserCurrentDBVO>().resources.at(1); }

    static inline int64_t now = 1'800'000'000'000;
};

TEST_F(PurchaseTest, ForMoneyComesOnce) {
    const struct {
        const char* name;
        int32_t request;
        Trouble trouble;
    } cases[] = {
        {"nobody holds the goods back", C2S_MESSAGE_TYPE::RECHARGE_MONEY_QUERY.id, Trouble::RequestLost},
        {"they are held back twice", C2S_MESSAGE_TYPE::RECHARGE_MONEY_QUERY.id, Trouble::AskedTwice},
        {"paid, request lost", C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE.id, Trouble::RequestLost},
        {"paid, answer lost", C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE.id, Trouble::AnswerLost},
        {"paid, asked twice", C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE.id, Trouble::AskedTwice},
    };
    int64_t goods = 120;  // the first one counts twice
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const int64_t before = Jade();
        const auto asked = Spoil(c.request, c.trouble);
        now += 3000;
        RechargeManager::Instance().AddRecharge("gems_60", RechargeType::COMMON);
        ASSERT_TRUE(Await([] { return Order().Active(); }));
        Confirm();
        ASSERT_TRUE(Await([&] { return asked->Has(c.request); }));
        if (c.trouble == Trouble::RequestLost || c.trouble == Trouble::AnswerLost) {
            LoseConnection();
            ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES.id); }));
            ASSERT_TRUE(Settle());
            if (Order().Active()) Confirm();
        }
        EXPECT_TRUE(Await([&] { return Jade() != before && !Order().Active(); }));
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
        Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO);
        ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO.id); }));
        runtime.Frame();
        EXPECT_EQ(Jade(), before + std::exchange(goods, 60));
    }
}

TEST_F(PurchaseTest, TheHeroForTheFirstPaymentIsKept) {
    const int32_t hero =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::BATTLE_FIRST_CHARGE)->intvalue;
    EXPECT_FALSE(Store<Offers>().battle_has_bought);
    ASSERT_FALSE(Store<HeroCollection>().HasGveHero(hero));
    RechargeManager::Instance().AddRecharge("battle_hero", RechargeType::FIRST_PAY_REWARD_BATTLE, -1);
    ASSERT_TRUE(Await([] { return Order().Active(); }));
    Confirm();
    EXPECT_TRUE(Await([] { return Store<Offers>().battle_has_bought; }));
    EXPECT_TRUE(Store<HeroCollection>().HasGveHero(hero));
}

// One comes with the level, one was there from the start. They hold one thing each.
TEST_F(PurchaseTest, NoblesOpenTheirBags) {
    constexpr int32_t bag = 100101;
    const auto bags = [] { return Store<Backpack>().GetItemNumByConfigyID(bag); };
    RechargeManager::Instance().AddRecharge("gems_300", RechargeType::COMMON);
    ASSERT_TRUE(Await([] { return Order().Active(); }));
    Confirm();
    ASSERT_TRUE(Await([&] { return bags() == 2; }));
    ASSERT_TRUE(Settle());
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_GVE_BACK_PACK");
    const auto backpack = [] { return HallScreens::Held<BackpackUI>(); };
    ASSERT_TRUE(Await([&] { return backpack()->open_button.Active(); }));
    TapOn(*backpack()->open_button);
    EXPECT_TRUE(Await([&] { return bags() == 1; }));
    EXPECT_TRUE(Await([] { return RewardTips::Instance().HasMore(); }));
}

TEST_F(PurchaseTest, AHeroWhoComesWithANobleLevelIsNew) {
    RechargeManager::Instance().AddRecharge("gems_980", RechargeType::COMMON);
    ASSERT_TRUE(Await([] { return Order().Active(); }));
    Confirm();
    const auto rewards = [] { return HallScreens::Held<ResourcesTipUI>(); };
    ASSERT_TRUE(Await([&] {
        if (rewards().Active() && !rewards()->noble_badge.Active()) RewardTips::Instance().CloseFirst();
        return rewards().Active() && rewards()->noble_badge.Active();
    }));
    EXPECT_TRUE(rewards()->heroes_gob.Active()) << "and no card of somebody whom he has";
}

// Each is paid for once, and put on.
TEST_F(PurchaseTest, SkinsAreBoughtAndWorn) {
    using namespace C2S_MESSAGE_TYPE;
    const struct {
        int32_t skin;
        int64_t price;
        Trouble trouble;
    } cases[] = {{604101, 180, Trouble::RequestLost},
                 {604301, 280, Trouble::AnswerLost},
                 {602001, 480, Trouble::AskedTwice}};
    const auto shop = [] { return HallScreens::Held<SkinBuyUI>(); };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.skin);
        const int64_t before = Jade();
        const auto is_owned = [&] { return Store<HeroCollection>().HasSkin(c.skin); };
        const auto open = [&] {
            HallScreens::Open<SkinBuyUI>([&](SkinBuyUI& screen) { screen.Open(c.skin); });
            ASSERT_TRUE(Await([&] { return shop().Active(); }));
            ASSERT_TRUE(Settle());
        };
        open();
        const auto asked = Spoil(GVE_SHOP_SKIN_BUY.id, c.trouble);
        TapOn(*shop()->btn_buy);
        ASSERT_TRUE(Await([&] { return asked->Has(GVE_SHOP_SKIN_BUY.id); }));
        if (c.trouble != Trouble::AskedTwice) {
            LoseConnection();
            ASSERT_TRUE(Await([&] { return asked->Has(LOAD_CACHE_MESSAGES.id); }));
            ASSERT_TRUE(Settle());
        }
        if (c.trouble == Trouble::RequestLost) {
            open();
            TapOn(*shop()->btn_buy);
        }
        EXPECT_TRUE(Await([&] { return is_owned() && Jade() == before - c.price; })) << Jade();
        Server::Send(SKIN_WEAR, {.skin_id = c.skin});
        EXPECT_TRUE(Await([&] { return Store<HeroCollection>().SkinIsUsed(c.skin); }));
    }
}

// The order is still being written when the player loses patience.
TEST_F(PurchaseTest, PressedAgainItIsStillOne) {
    const int64_t before = Jade();
    Servers().Http().Spoil("/order",
                           [](test::HttpServer::Reply& reply) { reply.delay = std::chrono::hours(1); });
    RechargeManager::Instance().AddRecharge("gems_60", RechargeType::COMMON);
    ASSERT_TRUE(Await([] { return Order().Active(); }));
    const int orders = Servers().Http().RequestsFor("/uc/pay/token/wx/order");
    Confirm();
    ASSERT_TRUE(Await([&] { return Servers().Http().RequestsFor("/uc/pay/token/wx/order") == orders + 1; }));
    const auto asked = Spoil(C2S_MESSAGE_TYPE::RECHARGE_MONEY_QUERY.id, Trouble::AskedTwice);
    Confirm();
    Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO);
    ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO.id); }));
    EXPECT_FALSE(asked->Has(C2S_MESSAGE_TYPE::RECHARGE_MONEY_QUERY.id));
    Servers().Http().Mend();
    EXPECT_TRUE(Await([&] { return Jade() > before; }));
}

TEST_F(PurchaseTest, TheNextOrderWaitsUntilTheOneBeforeIsPaid) {
    const int64_t before = Jade();
    Servers().Http().Spoil("/order",
                           [](test::HttpServer::Reply& reply) { reply.delay = std::chrono::hours(1); });
    const int orders = Servers().Http().RequestsFor("/uc/pay/token/wx/order");
    const auto order = [this](const char* pack) {
        now += 3000;
        RechargeManager::Instance().AddRecharge(pack, RechargeType::COMMON);
        ASSERT_TRUE(Await([] { return Order().Active(); }));
    };
    order("gems_60");
    Confirm();
    ASSERT_TRUE(Await([&] { return Servers().Http().RequestsFor("/uc/pay/token/wx/order") == orders + 1; }));
    Order()->Close();
    order("gems_300");
    runtime.Frame();
    EXPECT_FALSE(Order()->confirmBtn->Interactable());
    Servers().Http().Mend();
    ASSERT_TRUE(Await([&] { return Jade() == before + 120 && Order()->confirmBtn->Interactable(); }));
    ASSERT_TRUE(Order().Active()) << "he hasn't paid for this one yet";
    now += 3000;
    Order()->confirmBtn->clicked.Raise();  // the goods of the first one lie over it
    EXPECT_TRUE(Await([&] { return Jade() > before + 120 && !Order().Active(); }));
}

TEST_F(PurchaseTest, EnergyAndStaminaArePaidForOnce) {
    const struct {
        const char* name;
        int32_t request;
        void (EnergyAndLimits::*buy)() const;
        int32_t (*owned)();
        int64_t silver, jade;  // what it costs
    } packs[] = {
        {"energy", C2S_MESSAGE_TYPE::BUY_ENERGY_HOT.id, &EnergyAndLimits::SendBuyEnergy,
         [] { return Store<CampaignProgress>().gveLevelInfo.energy; }, 0, 50},
        {"stamina", C2S_MESSAGE_TYPE::BUY_STORY_STAMINA.id, &EnergyAndLimits::SendBuyStoryStamina,
         [] { return StoryDBManager::Instance().infos.used_stamina; }, 1000, 0},
    };
    Server::Send(C2S_MESSAGE_TYPE::STORY_INFO);
    Server::Send(C2S_MESSAGE_TYPE::CC_ADD_ITEMS, {.id = 0, .count = 5000});
    ASSERT_TRUE(Await([&] { return packs[1].owned() > 0 && Silver() >= 5000; }));
    for (const auto& pack : packs) {
        int32_t owned = pack.owned();
        for (const Trouble trouble : {Trouble::RequestLost, Trouble::AnswerLost, Trouble::Refused}) {
            SCOPED_TRACE(engine::Concat(pack.name, ' ', static_cast<int>(trouble)));
            const int64_t silver = Silver(), jade = Jade();
            const auto asked = Spoil(pack.request, trouble);
            (Store<EnergyAndLimits>().*pack.buy)();
            ASSERT_TRUE(Await([&] { return asked->Has(pack.request); }));
            if (trouble == Trouble::Refused) {
                EXPECT_TRUE(Await([] { return !Message().empty(); }));
                MainSceneCanvasUI::Instance()->error_ui->Close();
            } else {
                LoseConnection();
                ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES.id); }));
                ASSERT_TRUE(Settle());
            }
            if (trouble != Trouble::AnswerLost) (Store<EnergyAndLimits>().*pack.buy)();
            owned += 60;
            EXPECT_TRUE(Await([&] { return pack.owned() == owned; })) << pack.owned();
            EXPECT_TRUE(
                Await([&] { return Silver() == silver - pack.silver && Jade() == jade - pack.jade; }));
        }
    }
}

TEST_F(PurchaseTest, WhatAThingIsTellsTheWayToTheShop) {
    OpenItemTip(ItemAnyInfo::OfResource(1, 1));
    ASSERT_TRUE(Await([] { return HallScreens::Held<ItemInfoTipsUI>().Active(); }));
    runtime.Frame();
    for (const SceneObject* row : HallScreens::Held<ItemInfoTipsUI>()->iumpInfoUI->Object().Children()) {
        if (row->Active() && row->Get<JumpInfoItem>()) TapOn(*row->Get<JumpInfoItem>()->btn_jump);
    }
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN_SHOP"); }));
    EXPECT_FALSE(HallScreens::Held<ItemInfoTipsUI>().Active());
    TapOn(*HallScreens::Held<VipShopUI>()->btn_close);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

}  // namespace
}  // namespace game
