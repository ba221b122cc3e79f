#include "app/feature.h"
#include "app/payment/pay_sdk.h"
#include "app/payment/recharge_manager.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/state_events.h"
#include "app/stores/player/profile_events.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "ui/main/hall_events.h"
#include "ui/payment/anti_indulge_vip_tip_ui.h"
#include "ui/payment/confirm_order_ui.h"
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

}  // namespace

namespace features {
extern const Feature payment{.screens = screens,
                             .hall_buttons = hall_buttons,
                             .states = states,
                             .handlers = handlers,
                             .stores = stores,
                             .events = events};
}

}  // namespace game
