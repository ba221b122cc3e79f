#include "app/payment/recharge_manager.h"

#include <nlohmann/json.hpp>
#include <utility>

#include "app/payment/pay_sdk.h"
#include "app/platform/analytics.h"
#include "app/platform/sdk_manager.h"
#include "app/scenes/scene_dialogs.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/item_any_info.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/log.h"
#include "net/messages/draws.h"
#include "net/messages/recharge.h"
#include "net/messages/shared_records.h"
#include "net/udp_net_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/payment/pay_pop_ui.h"
#include "ui/rewards/resources_cost_tip_ui.h"

namespace game {

namespace {

// What ties a payment to the purchase.
std::string PurchaseOf(const PayParam& param) {
    return SDKManager::GetParamBody(
        {{"sid", param.Sid}, {"rid", param.Rid}, {"type", param.Type}, {"tid", param.Tid}});
}

int64_t Connection() {
    return UDPNetManager::Instance().ConnectionNumber();
}

// The game server and those of battles have the same requests under different ids.
template <class Record>
void SendFromHere(Request<Record> in_lobby, Request<Record> in_battle, const Record& record) {
    Server::Send(MainSceneCanvasUI::Instance() ? in_lobby : in_battle, record);
}

}  // namespace

bool RechargeManager::AddRecharge(const std::string& recharge_id, RechargeType type, int32_t type_id) {
    constexpr int32_t for_resources = 2;
    engine::LogInfo("AddRecharge ", recharge_id);
    const VipShopVO* product = ShopConfigManager::Instance().GetVipShopVO(recharge_id);
    if (!product) {
        engine::LogWarning("there is no product ", recharge_id);
        return false;
    }
    if (product->type == for_resources) return BuyWithResources(*product, type, type_id);
    const EnergyAndLimits& limits = Store<EnergyAndLimits>();
    if (limits.IsShowAntiIndulgeTip(product->need_money)) {
        limits.ShowAntiTip(product->need_money);
        return false;
    }
    return CallPay(*product, recharge_id, type, type_id);
}

bool RechargeManager::BuyWithResources(const VipShopVO& product, RechargeType type, int32_t type_id) {
    const MoneyMessageVO* request =
        ShopConfigManager::Instance().GetMoneyMessageVO(static_cast<int32_t>(type));
    const auto buy = [this, request, type_id] {
        if (!request) return;
        // Each kind has a refusal of its own.
        EndListening();
        Listen(request->error_message_id, [this](const S2C_MessageVO& refusal) {
            if (refusal.data.Is<S2C_Lobby_Error>()) RechargeFinishError(refusal.GetData<S2C_Lobby_Error>());
        });
        Server::SendById(request->message_id, C2S_IntHolder{.int_value = type_id});
    };
    const ResourceCountVO* price = RowAt(product.need_resource, 0);
    if (price && Store<Backpack>().GetResourceNum(price->type) < price->count) {
        if (price->type == static_cast<int32_t>(UserResourcesType::brick)) {
            ResourcesCostTipUI::ShowTips(*price, engine::Callback<void()>(buy));
            return true;  // it's up to him
        }
        if (price->type == static_cast<int32_t>(UserResourcesType::gou_yu)) {
            ResourcesCostTipUI::ShowEnoughTips();
            return false;
        }
    }
    buy();
    return true;
}

bool RechargeManager::CallPay(const VipShopVO& product, const std::string& recharge_id, RechargeType type,
                              int32_t type_id) {
    if (!IsCanClick()) return false;
    PaySDK::OpenConfirmOrder({.ProductName = TextOf(product.pay_title),
                              .ProductPrice = product.need_money,
                              .Rid = recharge_id,
                              .Type = std::to_string(static_cast<int32_t>(type)),
                              .Tid = std::to_string(type_id),
                              .Sid = std::to_string(Store<UserCurrentDBVO>().session_id)});
    return true;
}

// A second press that was meant for the first one buys nothing. Another server's clock may be behind.
bool RechargeManager::IsCanClick() {
    constexpr int64_t pause = 2000;  // ms
    const int64_t now = Server::Now();
    if (now >= click_time_ && now <= click_time_ + pause) return false;
    click_time_ = now;
    return true;
}

// ---- around a payment

void RechargeManager::SendRechargeMoneyQuery(const PayParam& param, const std::string& open_id,
                                             const engine::Callback<void()>& pay) {
    param_ = param;
    asked_.push_back({.connection = Connection(), .time = Server::Now(), .param = param, .pay = pay});
    SendFromHere<C2S_RechargeMoneyQuery>(
        C2S_MESSAGE_TYPE::RECHARGE_MONEY_QUERY, C2S_MESSAGE_TYPE::BATTLE_SERVER_RECHARGE_QUERY,
        {.attach = PurchaseOf(param), .money = param.ProductPrice, .open_id = open_id});
}

void RechargeManager::RechargeMoneyQuery(const S2C_RechargeCheckVO& answer) {
    if (asked_.empty()) return;  // a second answer; what the first one holds back is being paid
    const auto is_lost = [](const Asked& asked) {
        constexpr int64_t patience = 30'000;  // ms
        return asked.connection != Connection() || Server::Now() - asked.time > patience;
    };
    while (asked_.size() > 1 && is_lost(asked_.front())) asked_.pop_front();
    const Asked asked = std::move(asked_.front());
    asked_.pop_front();
    const bool is_latest = asked_.empty();
    if (!is_latest) {
        // He has confirmed another order since, which has an answer of its own.
        if (answer.error_code == 0) Release(asked.param, answer.inventory_id);
        return;
    }
    inventory_id_ = answer.inventory_id;
    if (answer.error_code == 0) return asked.pay();
    SceneDialogs::ShowError(TextOf("KEY_ERROR_" + std::to_string(answer.error_code)));
}

void RechargeManager::SendRechargeQueryInventoryRelease() {
    if (!param_.Rid.empty()) Release(param_, inventory_id_);
}

void RechargeManager::Release(const PayParam& param, int32_t inventory_id) {
    SendFromHere<C2S_RechargeMoneyReleaseInventory>(
        C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE,
        C2S_MESSAGE_TYPE::BATTLE_RECHARGE_QUERY_INVENTORY_RELEASE,
        {.attach = PurchaseOf(param), .money = param.ProductPrice, .inventory_id = inventory_id});
}

void RechargeManager::ForgetPayment() {
    EndListening();
    asked_.clear();
}

void RechargeManager::RechargeFinishError(const S2C_Lobby_Error& error) {
    if (MainSceneCanvasUI::Instance()) SceneDialogs::ShowError(ErrorCodeUtils::GetErrorCodeTips(error));
}

// ---- elsewhere

void RechargeManager::PayPopPC() {
    Server::Send(C2S_MESSAGE_TYPE::PC_RECHARGE_LINK);
}

// Whoever has the link can pay for this account, so it doesn't go into the log.
void RechargeManager::PCRechargeLink(const S2C_StrHolder& link) {
    if (!link.value.empty()) SDKManager::ShowWebPage(link.value);
}

void RechargeManager::ChargeReport(const S2C_RechargeReport& report) {
    const nlohmann::ordered_json purchase = {{"price", report.money * 0.01},
                                             {"orderId", report.order_id},
                                             {"paymentType", PaySDK::mPaymentType},
                                             {"productName", param_.ProductName},
                                             {"productId", param_.Rid},
                                             {"productType", param_.Type}};
    GravityEngineScriptSDK::Instance().TrackPayEvent(
        purchase.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace));
}

void RechargeManager::OpenPayPopPCUI() {
    HallScreens::OpenAnywhere<PayPopPCUI>([](PayPopPCUI& screen) { screen.Open(); });
}

void RechargeManager::PayPopAndroid() {
    HallScreens::OpenAnywhere<PayPopAndroidUI>([](PayPopAndroidUI& screen) { screen.Open(); });
}

}  // namespace game

INSTANCE(game::RechargeManager)
