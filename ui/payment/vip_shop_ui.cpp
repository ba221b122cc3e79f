#include "ui/payment/vip_shop_ui.h"

#include <algorithm>
#include <utility>

#include "app/payment/recharge_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "app/states/way_back.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/heroes/handbook/look_at_hero.h"
#include "ui/heroes/skins/skin_buy_ui.h"
#include "ui/main/hall_mode.h"
#include "ui/payment/anti_indulge_vip_tip_ui.h"
#include "ui/rewards/buy_energy_ui.h"

namespace game {

FIELDS(VipShopItem, more_gob, most_gob, name_text, diamond_obj, month_card_diamond_obj, diamond_count_text,
       buy_tip_text, cost_text, buy_button);
FIELDS(VipShopBuyUI, noblePanel, btn_preview, vip_shop_items, skins_button, crowns_button, stamina_button);
FIELDS(VipShopUI, btn_close, help_button, shop_button, noble_button, has_resource, vipShopBuyUI,
       noblePrivilegeUI, nobleScoreSystemUI, nobleWelfareUI, rechargeTrack);

void VipShopItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(buy_button, Bind<&VipShopItem::BuyOnClick>(this));
    Listen(EVENT_DEFINE::REFRESH_VIP_DOUBLE_MARK, Bind<&VipShopItem::RefreshDoubleMark>(this));
}

void VipShopItem::SetData(const Shown& shown) {
    more_gob.SetActive(shown.place > 0);
    most_gob.SetActive(shown.place > 1);
    shown_ = shown;
    const VipShopVO* payment = ShopConfigManager::Instance().GetVipShopVO(shown.pack->pay_id);
    extra_ = FieldOf(payment, &VipShopVO::gouyu) - FieldOf(payment, &VipShopVO::vip_exp);
    name_text->SetValue(shown.pack->name);
    buy_tip_text->SetValue(TextOf(shown.is_frist_charge ? "SYSTEM_TIPS_2" : "SYSTEM_TIPS_3"));
    diamond_count_text->SetValue(engine::Concat('+', GameUtils::GetFullValue(extra_)));
    // A pack without a price in the table can't be bought.
    buy_button->SetInteractable(payment != nullptr);
    cost_text->SetValue(payment ? TextOf("PRICE_YUAN", {GameUtils::PriceText(payment->need_money)})
                                : std::string());
    RefreshDoubleMark();
}

void VipShopItem::RefreshDoubleMark() {
    constexpr int32_t month_card = 0;
    if (!shown_.pack) return;
    const bool is_card = shown_.pack->id == month_card;
    const bool is_double = is_card && YVKBridgeManager::Instance().GetTypeTimes(month_card);
    const bool has_bonus = !is_double && (shown_.is_frist_charge || (extra_ > 0 && !is_card));
    month_card_diamond_obj.SetActive(is_double);
    diamond_obj.SetActive(has_bonus);
    diamond_count_text.SetActive(has_bonus && !shown_.is_frist_charge);
}

// The RechargeManager also tells minors about their limits.
void VipShopItem::BuyOnClick() {
    if (shown_.pack)
        RechargeManager::Instance().AddRecharge(shown_.pack->pay_id, RechargeType::COMMON, shown_.pack->id);
}

namespace {

// Nobody buys it before he has a use for it.
void OfferEnergy() {
    constexpr std::string_view levels = "GAME_STATE_GVE_CREATROOM";
    if (HallMode::IsClosed(levels)) return UIUtils::ShowTip(HallMode::To(levels)->WhenItOpens());
    BuyEnergyUI::Offer(true);
}

}  // namespace

void VipShopBuyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&VipShopBuyUI::UpdateInfo>(this));
    Listen(btn_preview, Bind<&VipShopBuyUI::OnPreviewNoble>(this));
    Listen(skins_button, [] {
        const std::vector<int32_t> skins = SkinBuyUI::OnSale();
        skins.empty() ? UIUtils::ShowTip("SKINS_NONE_LEFT") : LookAtHero(skins.front());
    });
    Listen(crowns_button, [] { EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_BATTLE_PASS"); });
    Listen(stamina_button, &OfferEnergy);
    UpdateInfo();
}

void VipShopBuyUI::UpdateInfo() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    noblePanel->UpdateInfo(player.noble_level, player.noble_exp, false);
}

void VipShopBuyUI::SetData(const tolvi::OrderedMap<std::string, int32_t>* charge_dict) {
    std::vector<VipShopItem::Shown> packs;
    for (const auto& [id, pack] : ShopConfigManager::Instance().GetInvestShopList())
        packs.push_back({&pack, charge_dict && !charge_dict->Has(pack.pay_id)});
    std::ranges::sort(packs, {}, [](const VipShopItem::Shown& shown) { return shown.pack->id; });
    for (size_t i = 0; i < packs.size(); ++i) packs[i].place = static_cast<int>(i);
    FillLater(vip_shop_items, [this, packs] { vip_shop_items->SetData(packs); });
}

void VipShopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO, Bind<&VipShopUI::GetedRewardInfo>(this));
    Listen(S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD, Bind<&VipShopUI::GetedRewardInfo>(this));
    Listen(help_button, Bind<&VipShopUI::HelpBtnClick>(this));
    Listen(EVENT_DEFINE::NOBLE_SHOW_NEXT_PREVIEW, Bind<&VipShopUI::OnNobleClick>(this));
    Listen(EVENT_DEFINE::NOBLE_SHOW_SCORE_SYSTEM, Bind<&VipShopUI::ShowNobleScoreSystem>(this));
    Listen(EVENT_DEFINE::NOBLE_SHOW_WELFARE, Bind<&VipShopUI::ShowNobleWelfare>(this));
    UpdateInfo();
    const auto ask = [] { Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO); };
    Listen(S2C_MESSAGE_TYPE::RECHARGE_FINISH, ask);  // the next pack of this kind may not be doubled any more
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>(ask));
    ask();
    const auto page = [](const auto& widget) { return widget ? &widget->Object() : nullptr; };
    TabPages::On(this)->SetTabs({{.button = shop_button, .page = page(vipShopBuyUI)},
                                 {.button = noble_button, .page = page(noblePrivilegeUI)}});
    ShowPage(SHOP);
    // What was known the last time stays until the answer.
    if (vipShopBuyUI->vip_shop_items->GetItemsCount() == 0) vipShopBuyUI->SetData(nullptr);
}

void VipShopUI::OpenHere() {
    const bool is_page = CurrentState::Is("GAME_STATE_SHOP") || CurrentState::Is("GAME_STATE_MAIN_SHOP");
    if (const Widget<VipShopUI> page = HallScreens::Held<VipShopUI>(); is_page && page.Active()) {
        HallScreens::LeavePage();  // closes what lies over it
        return page->ShowPage(SHOP);
    }
    HallScreens::Open<VipShopUI>([](VipShopUI& shop) {
        shop.Open();
        shop.Listen(shop.btn_close, [] { HallScreens::Close<VipShopUI>(); });
    });
}

void VipShopUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::VIP_SHOP_ONDISABLE.Raise();
}

void VipShopUI::ShowPage(E_PAGE page) {
    TabPages::On(this)->Select(page);
}

void VipShopUI::HelpBtnClick() {
    AntiIndulgeVipTipUI::OpenNobleRule();
}

void VipShopUI::UpdateInfo() {
    has_resource->SetHasData(static_cast<int32_t>(UserResourcesType::gou_yu), false);
}

void VipShopUI::GetedRewardInfo(const S2C_RechargeRewardInfo& info) {
    vipShopBuyUI->SetData(&info.charged_map);
    rechargeTrack->UpdateRewardList(info.list);
}

// ---- its state

void GameStateShop::InitWith(const tolvi::StateData& data) {
    action_ = data.Count() > 0 ? data.Get<Callback<void()>>(0) : Callback<void()>();
}

void GameStateShop::DelayEnter(VipShopUI& shop) {
    shop.Open();
    Listen(shop.btn_close, Bind<&GameStateShop::Close>(this));
    TellGuides();
}

void GameStateShop::Exit() {
    ScreenState::Exit();
    if (const Callback<void()> then = std::exchange(action_, {})) then();
}

void GameStateMainShop::Begin(VipShopUI::E_PAGE page) {
    page_ = page;
    if (!WayBack::IsTaken()) way_back_ = self.CurrentStateName();
}

void GameStateMainShop::Enter() {
    ScriptedState::Enter();
    YVKBridgeManager& scripts = YVKBridgeManager::Instance();
    scripts.OpenMainShop(scripts.shopPage);
}

void GameStateMainShop::TurnTo(int32_t page) {
    HallScreens::Held<VipShopUI>()->ShowPage(PageOf(page));
}

void GameStateMainShop::DelayEnter(VipShopUI& shop) {
    shop.Open();
    shop.ShowPage(page_);
    GoBackWith(shop.btn_close);
    TellGuides();
}

void GameStateMainShop::Back() {
    const std::string last = std::exchange(way_back_, {});  // that page may lead back here, too
    const auto* page = self.GetState<BaseGameState>(last);
    const bool has_same_screen = last == "GAME_STATE_SHOP";
    page && page->IsPage() && !has_same_screen ? WayBack::To(self, last) : BackToChoice();
}

}  // namespace game
