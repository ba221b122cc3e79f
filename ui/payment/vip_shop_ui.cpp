#include "ui/payment/vip_shop_ui.h"

#include <utility>

#include "app/payment/recharge_manager.h"
#include "app/states/way_back.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "base/string_data.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "ui/base/tab_pages.h"
#include "ui/payment/anti_indulge_vip_tip_ui.h"

namespace game {

FIELDS(VipShopItem, more_gob, most_gob, name_text, diamond_obj, diamond_count_text, buy_tip_text, cost_text,
       buy_button);
FIELDS(VipShopUI, btn_close, help_button, shop_button, noble_button, has_resource,
       In(shop_gob, noblePanel, item_template), noblePrivilegeUI, nobleScoreSystemUI, nobleWelfareUI);

namespace {

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

}  // namespace

void VipShopItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_button,
           [this] { RechargeManager::Instance().AddRecharge(shop_id_, RechargeType::COMMON, pack_id_); });
}

void VipShopItem::SetData(const InvestShopVO& pack, bool is_frist_charge, int place) {
    more_gob.SetActive(place > 0);
    most_gob.SetActive(place > 1);
    shop_id_ = pack.pay_id;
    pack_id_ = pack.id;
    const VipShopVO* payment = ShopConfigManager::Instance().GetVipShopVO(pack.pay_id);
    const int32_t extra = FieldOf(payment, &VipShopVO::gouyu) - FieldOf(payment, &VipShopVO::vip_exp);
    name_text->SetValue(pack.name);
    buy_tip_text->SetValue(TextOf(is_frist_charge ? "SYSTEM_TIPS_2" : "SYSTEM_TIPS_3"));
    const bool has_bonus = is_frist_charge || extra > 0;
    diamond_obj.SetActive(has_bonus);
    buy_tip_text.SetActive(has_bonus);
    diamond_count_text.SetActive(has_bonus && !is_frist_charge);
    diamond_count_text->SetValue(engine::Concat('+', extra));
    cost_text->SetValue(
        TextOf("PRICE_YUAN", {GameUtils::PriceText(FieldOf(payment, &VipShopVO::need_money))}));
}

void VipShopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO, Bind<&VipShopUI::GetedRewardInfo>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&VipShopUI::UpdateInfo>(this));
    Listen(help_button, [] { AntiIndulgeVipTipUI::OpenNobleRule(); });
    Listen(EVENT_DEFINE::NOBLE_SHOW_SCORE_SYSTEM, Callback<void()>([this] { nobleScoreSystemUI->Open(); }));
    Listen(EVENT_DEFINE::NOBLE_SHOW_WELFARE, Callback<void()>([this] { nobleWelfareUI->Open(); }));
    UpdateInfo();
    GetedRewardInfo({});
    const auto ask = [] { Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO); };
    Listen(S2C_MESSAGE_TYPE::RECHARGE_FINISH, ask);  // it was the first of its kind, maybe
    ask();
    const auto pages = TabPages::On(this);
    pages->SetTabs(
        {{.button = shop_button, .page = shop_gob},
         {.button = noble_button, .page = noblePrivilegeUI ? &noblePrivilegeUI->Object() : nullptr}});
    pages->Select(0);
}

void VipShopUI::UpdateInfo() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    has_resource->SetHasData(static_cast<int32_t>(UserResourcesType::gou_yu), false);
    noblePanel->UpdateInfo(player.noble_level, player.noble_exp, false);
}

void VipShopUI::GetedRewardInfo(const S2C_RechargeRewardInfo& info) {
    std::vector<const InvestShopVO*> packs;
    for (const auto& [id, pack] : ShopConfigManager::Instance().GetInvestShopList()) packs.push_back(&pack);
    vip_shop_items_.Show(item_template, packs, [&](VipShopItem& item, const InvestShopVO* pack, int place) {
        item.SetData(*pack, !info.charged_map.Has(pack->pay_id), place);
    });
}

// ---- its state

void GameStateShop::InitWith(const tolvi::StateData& data) {
    action_ = data.Count() > 0 ? data.Get<Callback<void()>>(0) : Callback<void()>();
}

void GameStateShop::OnScreen(VipShopUI& shop) {
    shop.Open();
    Listen(shop.btn_close, Bind<&GameStateShop::Close>(this));
    TellGuides();
}

void GameStateShop::Exit() {
    ScreenState::Exit();
    if (const Callback<void()> then = std::exchange(action_, {})) then();
}

void GameStateMainShop::Enter() {
    ScriptedState::Enter();
    YVKBridgeManager& scripts = YVKBridgeManager::Instance();
    scripts.OpenMainShop(scripts.shopPage);
}

void GameStateMainShop::OnScreen(VipShopUI& shop) {
    shop.Open();
    GoBackWith(shop.btn_close);
    TellGuides();
}

void GameStateMainShop::Back() {
    // These two come before a shop, not back from it.
    const std::string& last = self.LastStateName();
    const bool is_step = last == "GAME_STATE_ACTIVITY" || last == "GAME_STATE_UPGACHA";
    WayBack::To(self, is_step ? "GAME_STATE_MAIN" : last);
}

}  // namespace game
