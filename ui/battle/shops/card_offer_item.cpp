#include "ui/battle/shops/card_offer_item.h"

#include "app/payment/recharge_manager.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/shops/offer_price.h"

namespace game {

FIELDS(CardOfferItem, card_icon, name_text, brings_text, btn_buy, price_text, Hidden(first_pay_gob),
       old_price_text);

namespace {

// The privileges of a card, one in each line.
std::string WhatBrings(int32_t card) {
    std::string lines;
    for (const VipPrivilegeVO* privilege : ShopConfigManager::Instance().GetVipPrivileges(card)) {
        std::vector<std::string> numbers;
        const bool is_share =
            privilege->vip_type == static_cast<int32_t>(VIP_PRIVILEGE_TYPE::KILL_ENEMY_ADD_GOLD);
        for (const engine::Fixed number : privilege->num)
            numbers.push_back(
                std::to_string((is_share ? number * 100 + engine::Fixed::Of("0.5") : number).ToInt()));
        if (!lines.empty()) lines += '\n';
        lines += tolvi::StringData::Instance().GetString(engine::Concat("CARD_BRINGS_", privilege->vip_type),
                                                         numbers);
    }
    return lines;
}

}  // namespace

void CardOfferItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_buy, Bind<&CardOfferItem::Buy>(this));
}

void CardOfferItem::SetData(int32_t card, const PlayerInGameVO& me) {
    const VipCardShopVO* offer = ShopConfigManager::Instance().GetVipCardVO(card);
    Object().SetActive(offer != nullptr);
    if (!offer) return;
    const bool is_first = !me.bought_vip_list.Contains(card) && offer->first_pay_id != "empty";
    card_ = card;
    pay_id_ = is_first ? offer->first_pay_id : offer->pay_id;
    card_icon->SetSprite({.name = offer->icon});
    const VipShopVO* product = ShopConfigManager::Instance().GetVipShopVO(pay_id_);
    name_text->SetValue(TextOf(product ? product->pay_title : ""));
    brings_text->SetValue(WhatBrings(card));
    price_text->SetValue(PriceOf(pay_id_));
    first_pay_gob.SetActive(is_first);
    old_price_text->SetValue(is_first ? PriceOf(offer->pay_id) : "");
}

void CardOfferItem::Buy() const {
    RechargeManager::Instance().AddRecharge(pay_id_, RechargeType::VIP_CARD_BATTLE, card_);
}

void CardShopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&CardShopUI::Close>(this));
    Listen(EVENT_DEFINE::BUY_VIP_SUCCESS(BattleUserDBManager::Instance().current_session_id),
           Bind<&CardShopUI::BuySuccess>(this));
}

void CardShopUI::BuySuccess(const std::vector<int32_t>&) {
    UIUtils::ShowTip("GVE_WARNING_02");
    Close();
}

}  // namespace game
