#include "ui/battle/shops/battle_buy_vip_ui.h"

#include "app/payment/recharge_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/shops/offer_price.h"

namespace game {

FIELDS(BattleBuyVipUI, btn_close, btn_buy, price_text, btn_gold_buy, gold_card_price_text,
       Hidden(first_pay_gob), gold_card_old_price_text);

namespace {

constexpr int32_t card = 2, gold_card = 6;

}  // namespace

void BattleBuyVipUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto buy = [](const std::string& pay_id, int32_t of_card) {
        RechargeManager::Instance().AddRecharge(pay_id, RechargeType::VIP_CARD_BATTLE, of_card);
    };
    Listen(btn_close, Bind<&BattleBuyVipUI::Close>(this));
    Listen(btn_buy, [buy] {
        buy(FieldOf(ShopConfigManager::Instance().GetVipCardVO(card), &VipCardShopVO::pay_id), card);
    });
    Listen(btn_gold_buy, [this, buy] { buy(gold_pay_id_, gold_card); });
    Listen(EVENT_DEFINE::BUY_VIP_SUCCESS(BattleUserDBManager::Instance().current_session_id),
           Bind<&BattleBuyVipUI::BuySuccess>(this));
}

void BattleBuyVipUI::Open() {
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const VipCardShopVO* usual = shop.GetVipCardVO(card);
    const VipCardShopVO* golden = shop.GetVipCardVO(gold_card);
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!usual || !golden || !me) return Close();
    Object().SetActive(true);
    const bool is_first = !me->bought_vip_list.Contains(gold_card) && golden->first_pay_id != "empty";
    gold_pay_id_ = is_first ? golden->first_pay_id : golden->pay_id;
    price_text->SetValue(PriceOf(usual->pay_id));
    gold_card_price_text->SetValue(PriceOf(gold_pay_id_));
    first_pay_gob.SetActive(is_first);
    gold_card_old_price_text->SetValue(is_first ? PriceOf(golden->pay_id) : "");
}

void BattleBuyVipUI::BuySuccess(const std::vector<int32_t>&) {
    UIUtils::ShowTip("GVE_WARNING_02");
    Close();
}

}  // namespace game
