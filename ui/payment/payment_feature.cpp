#include "app/feature.h"
#include "app/payment/pay_sdk.h"
#include "app/payment/recharge_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/items/shop_config_manager.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "net/messages/shared_records.h"
#include "ui/main/hall_events.h"
#include "ui/payment/anti_indulge_vip_tip_ui.h"
#include "ui/payment/confirm_order_ui.h"
#include "ui/payment/gift_custom_ui.h"
#include "ui/payment/noble_level_up_ui.h"
#include "ui/payment/pay_pop_ui.h"
#include "ui/payment/vip_shop_ui.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

constexpr HallScreenRow screens[] = {
    HallScreen<ConfirmOrderUI>("ui/confirm_order/confirm_order", "confirmOrderUI"),
    HallScreen<PayPopPCUI>("ui/confirm_order/pay_pop_pc", "payPopPCUIRoot"),
    HallScreen<PayPopAndroidUI>("ui/confirm_order/pay_pop_android", "payPopAndroidUIRoot"),
    HallScreen<VipShopUI>("mainui/zhuanshi_shop", "vipShopUIRoot"),
};
constexpr HallButtonRow hall_buttons[] = {
    {.name = "shop_button", .place = HallButtonRow::Place::Menu, .order = 3, .state = "GAME_STATE_SHOP"}};
constexpr StateRow states[] = {
    GameState<GameStateShop>("GAME_STATE_SHOP"),
    GameState<GameStateMainShop>("GAME_STATE_MAIN_SHOP"),
};
constexpr MessageHandler handlers[] = {
    On<answer::RECHARGE_MONEY_QUERY_ERROR, &RechargeManager::RechargeMoneyQuery>(),
    On<answer::BATTLE_SERVER_RECHARGE_QUERY, &RechargeManager::RechargeMoneyQuery>(),
    On<answer::RECHARGE_MONEY_FINISH_ERROR, &RechargeManager::RechargeFinishError>(),
    On<answer::CHARGE_OFF, PaySDK::ReportOrderComplete>(),
    On<answer::CHARGE_REPORT, &RechargeManager::ChargeReport>(),
    On<answer::PC_RECHARGE_LINK, &RechargeManager::PCRechargeLink>(),
};
constexpr StoreRow stores[] = {{.other_player = [] { RechargeManager::Instance().ForgetPayment(); }}};
void OpenMainShop() {
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MAIN_SHOP");
}
void OpenShopPage(int32_t page) {
    YVKBridgeManager::Instance().shopPage = page;
    OpenMainShop();
}
constexpr EventRow events[] = {
    When<EVENT_DEFINE::OPEN_SHOP_UI, OpenMainShop>(),
    When<EVENT_DEFINE::JUMP_TO_SHOP, OpenShopPage>(),
    When<EVENT_DEFINE::NOBLE_LEVEL_UP, NobleLevelUpUI::Open>(),
    When<EVENT_DEFINE::ANTI_INDULGE_TIP, AntiIndulgeVipTipUI::OpenAny>(),
};

void ShowOrder(ConfirmOrderUI& screen) {
    screen.Open({.ProductName = "一袋勾玉", .ProductPrice = 600, .Rid = "gems_60"});
}
template <class Screen>
void OpenPopUp(Screen& screen) {
    screen.Open();
}
void ShowCustomGift(GiftCustomUI& screen) {
    DailyPackVO pack;
    pack.icon = "item/backpack";
    pack.item_rewards.Add() = {.id = 100001, .count = 3};
    for (const int32_t id : {100002, 100003, 600400}) pack.item_pool2.Add() = {.id = id, .count = 1};
    for (const int32_t id : {100013, 100101}) pack.item_pool3.Add() = {.id = id, .count = 2};
    screen.Open(pack);
}
void ShowNoble(NoblePrivilegeUI& page) {
    Store<UserCurrentDBVO>().noble_level = 1;
    Store<UserCurrentDBVO>().noble_exp = 120;
    page.UpdateRewards(3);
}
template <int32_t id>
void ShowPreview(NobleRewardPreview& preview) {
    preview.Show(ItemAnyInfo::OfItem(id, 1), 1);
}
void ShowNobleLevels(VipShopUI& shop) {
    shop.Open();
    shop.nobleScoreSystemUI->Open();
}
void ShowWelfare(VipShopUI& shop) {
    Store<UserCurrentDBVO>().noble_level = 4;
    shop.Open();
    shop.nobleWelfareUI->Open();
}
void ShowTrack(RechargeTrack& track) {
    Store<UserCurrentDBVO>().vip_exp = 640;
    track.Object().SetActive(true);
    track.UpdateRewardList({60});
}
constexpr TrialRow trials[] = {
    Trial<VipShopUI, ShowNobleLevels>("test/noble_levels"),
    Trial<VipShopUI, ShowWelfare>("test/noble_welfare"),
    Trial<NoblePrivilegeUI, ShowNoble>("test/noble"),
    Trial<NobleRewardPreview, ShowPreview<401301>>("test/noble_sky"),
    Trial<NobleRewardPreview, ShowPreview<400501>>("test/noble_frame"),
    Trial<NobleRewardPreview, ShowPreview<400201>>("test/noble_name"),
    Trial<NobleRewardPreview, ShowPreview<400102>>("test/noble_card"),
    Trial<NobleRewardPreview, ShowPreview<900021>>("test/noble_pet"),
    Trial<NobleRewardPreview, ShowPreview<1200002>>("test/noble_map"),
    Trial<RechargeTrack, ShowTrack>("test/recharge_track"),
    Trial<GiftCustomUI, ShowCustomGift>("test/custom_gift"),
    Trial<ConfirmOrderUI, ShowOrder>("test/order"),
    Trial<PayPopPCUI, OpenPopUp<PayPopPCUI>>("test/pay_on_page"),
    Trial<PayPopAndroidUI, OpenPopUp<PayPopAndroidUI>>("test/pay_on_phone"),
    Trial<VipShopUI, OpenPopUp<VipShopUI>>("test/vip_shop"),
};

}  // namespace

namespace features {
extern const Feature payment{.screens = screens,
                             .hall_buttons = hall_buttons,
                             .states = states,
                             .handlers = handlers,
                             .trials = trials,
                             .stores = stores,
                             .events = events};
}

}  // namespace game
