#include "app/stores/belongings/offers.h"

#include <gmock/gmock.h>

#include "app/services/setting_manager.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "battle/commands/vip.h"
#include "battle/players/gve_players.h"
#include "tests/ui/battle/prepared_battles.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/shops/battle_buy_first_charge_ui.h"
#include "ui/battle/shops/battle_buy_vip_ui.h"
#include "ui/battle/shops/hero_offers.h"
#include "ui/battle/shops/resource_preview_ui.h"
#include "ui/battle/shops/vip_events.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

TEST_F(WorkshopTest, CardsForTheBattleAreOfferedUntilOneCounts) {
    const auto offer = [] { return HallScreens::Held<BattleBuyVipUI>(); };
    EVENT_DEFINE::OPEN_BATTLE_BUY_VIP.Raise();
    for (int frame = 0; frame < 100 && !offer().Active(); ++frame) GoOn();
    ASSERT_TRUE(offer().Active());
    EXPECT_TRUE(offer()->gold_card->first_pay_gob.Active());
    const std::string first_price = offer()->gold_card->price_text->Value();
    Player().AddBoughtVips({6});
    offer()->Open();
    EXPECT_FALSE(offer()->gold_card->first_pay_gob.Active());
    EXPECT_NE(offer()->gold_card->price_text->Value(), first_price);
    const engine::Fixed gold = Me().gold();
    InGameShopManager::VipPrivilege(Me().session_id, {2});
    EXPECT_EQ(Me().gold(), gold + 150);
    GoOn();
    EXPECT_FALSE(offer().Active());
    EXPECT_TRUE(Me().GetVipPrivilegeValue(VIP_PRIVILEGE_TYPE::GOLD_ADD));
}

TEST_F(WorkshopTest, WhatACardWouldHaveBroughtComesWithIt) {
    const ResourcePreviewButton& opener = *static_cast<BattleUI&>(Hud()).resourcePreviewButton;
    const auto open = [&](const auto& screen) {
        Press(opener.btn_open_vip_resource_preview);
        for (int frame = 0; frame < 100 && !screen().Active(); ++frame) GoOn();
        return screen().Active();
    };
    EXPECT_FALSE(opener.btn_open_vip_resource_preview.Active()) << "training has no such cards";
    BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    battle.current_game_mode = GameMode::gve;
    battle.battle_level = 3;  // not in all levels
    Store<FunctionOpening>().open_vip_resource = true;
    Player().RefreshEquipment();
    GoOn();
    const auto preview = [] { return HallScreens::Held<VipResourcePreviewUI>(); };
    ASSERT_TRUE(open(preview));
    auto& player = dynamic_cast<GvePlayerInGameVO&>(Player());
    player.VipResourceReceive();
    GoOn();
    EXPECT_TRUE(preview()->nothing_text.Active());
    player.UpdateVipResourcePreviewByEnemyDead(500);
    player.UpdateWave(5);
    player.RefreshEquipment();
    GoOn();
    EXPECT_FALSE(preview()->nothing_text.Active());
    const int32_t saved = engine::Fixed(player.vip_preview_gold).ToInt(), gold = Me().gold().ToInt();
    EXPECT_THAT(preview()->txt_gold_preview->Value(), testing::StartsWith(std::to_string(saved)));
    const int32_t items = Me().equipment_backpack.Count();
    EXPECT_TRUE(preview()->equipment.Active());

    InGameShopManager::VipPrivilege(Me().session_id, {1});
    GoOn();
    EXPECT_EQ(Me().gold().ToInt(), gold + saved);
    EXPECT_EQ(Me().equipment_backpack.Count(), items + 1);
    EXPECT_FALSE(preview().Active());
    EXPECT_TRUE(opener.get_resource_success.Active());

    const auto last_card = [] { return HallScreens::Held<NewbieResourcePreviewUI>(); };
    ASSERT_TRUE(open(last_card));
    InGameShopManager::VipPrivilege(Me().session_id, {3});
    GoOn();
    EXPECT_FALSE(last_card().Active());
    EXPECT_FALSE(opener.btn_open_vip_resource_preview.Active()) << "he has all";
}

TEST_F(WorkshopTest, AHeroIsOfferedToWhoHasNeverPaid) {
    const Widget<Button>& opener = static_cast<BattleUI&>(Hud()).firstChargeButton->btn_open_buy_first_charge;
    EXPECT_FALSE(opener.Active());
    BattleUserDBManager::Instance().userDB.current_game_mode = GameMode::gve;
    Store<FunctionOpening>().open_first_pay_reward_battle = true;
    Store<Offers>().battle_has_bought = false;
    // He costs less for some hours of a new account.
    Store<UserCurrentDBVO>().create_time = Server::Now();
    GoOn();
    EXPECT_FALSE(opener.Active()) << "it opens by itself first";
    SettingManager::Instance().Change(Option::can_show_battle_first_charge, 0);
    GoOn();
    ASSERT_TRUE(opener.Active());
    const auto offer = [] { return HallScreens::Held<BattleBuyFirstChargeUI>(); };
    Press(opener);
    for (int frame = 0; frame < 100 && !offer().Active(); ++frame) GoOn();
    ASSERT_TRUE(offer().Active());
    EXPECT_TRUE(offer()->gob_pay_half.Active());
    EXPECT_NE(offer()->txt_pay_half_name->Value(), offer()->txt_pay_name->Value());
    Store<UserCurrentDBVO>().create_time = 0;
    offer()->Open();
    EXPECT_FALSE(offer()->gob_pay_half.Active());
    EXPECT_TRUE(offer()->priceItem.Active());

    const int32_t hero = offer()->first_charge_reward_item->Skin();
    InGameShopManager::BuyFirstCharge(Me().session_id, {hero});
    GoOn();
    EXPECT_FALSE(offer().Active());
    EXPECT_FALSE(opener.Active());
    EXPECT_TRUE(Hud().heroOffersUI->HasOffers()) << "he waits for a place on the bench";
}

}  // namespace
}  // namespace game
