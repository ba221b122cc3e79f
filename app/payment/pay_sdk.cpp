#include "app/payment/pay_sdk.h"

#include <nlohmann/json.hpp>
#include <optional>
#include <utility>

#include "app/payment/pay_http.h"
#include "app/payment/recharge_manager.h"
#include "app/platform/sdk_manager.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/io/native_calls.h"
#include "net/messages/recharge_records.h"
#include "ui/canvases/hall_screens.h"
#include "ui/payment/confirm_order_ui.h"

namespace game {

namespace {

using engine::Concat;
using engine::NativeCalls;

constexpr const char* sdk_answer = "PayCallBack";

// From the order until the native side has answered: a second one would be paid as well.
std::optional<PayParam> paying;

// By Enum_PayType.
constexpr const char* order_paths[] = {"/pay/token/wx/order", "/pay/token/ali/order"};
constexpr std::string_view payment_types[] = {"weixinpay", "alipay"};

std::string AttachmentOf(const PayParam& param) {
    return SDKManager::GetParamBody(
        {{"rid", param.Rid}, {"type", param.Type}, {"tid", param.Tid}, {"sid", param.Sid}});
}

// There's no cashier on a desktop. A server that gives its goods away takes an order for paid; any other one
// refuses, and nothing is bought.
std::string PayOnDesktop(std::string_view request) {
    const size_t json = request.find('{');
    const std::string order(json == std::string_view::npos ? "" : request.substr(json));
    const std::string address(
        request.substr(0, request.find(native_separator, request.find(native_separator) + 1)));
    const std::string paid = nlohmann::json{{"trade_no", PayOrder::Read(&order).trade_no}}.dump();
    PayHttp::Post_2("/pay/desktop/paid", paid, [address](const std::string* answer) {
        const int32_t code = PayOrder::Read(answer).code;
        if (code != 0) PayHttp::ShowError(code);
        NativeCalls::Shared().Answer(address, code == 0 ? "done" : "failed");
    });
    return {};
}

}  // namespace

void PaySDK::Connect() {
    NativeCalls::Shared().Listen(sdk_object, sdk_answer, &PaySDK::PayCallBack);
    NativeCalls::Shared().Listen(sdk_object, "SdkPayQueryOrderCallback", &PaySDK::QueryOrder);
    NativeCalls::Shared().Define("sdkPay_2", PayOnDesktop);
}

void PaySDK::OpenConfirmOrder(const PayParam& param) {
    HallScreens::OpenAnywhere<ConfirmOrderUI>([param](ConfirmOrderUI& screen) { screen.Open(param); });
}

void PaySDK::CloseConfirmOrder() {
    HallScreens::Close<ConfirmOrderUI>();
}

void PaySDK::SdkPay(Enum_PayType type, const PayParam& param) {
    if (paying) return;
    const auto fail = [](int32_t code) {
        paying.reset();
        PayHttp::ShowError(code);
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
    };
    const auto pay = [type, fail](const std::string* answer) {
        mPaymentType = payment_types[static_cast<size_t>(type)];
        if (const int32_t code = PayOrder::Read(answer).code; code != 0) return fail(code);
        NativeCalls::Shared().Call("sdkPay_2",
                                   Concat(sdk_object, native_separator, sdk_answer, native_separator,
                                          static_cast<int>(type), native_separator, *answer));
    };
    RechargeManager::Instance().SendRechargeMoneyQuery(param, "", [type, param, pay] {
        paying = param;
        PayHttp::GetPayParam(
            order_paths[static_cast<size_t>(type)],
            {.content = param.ProductName, .money = param.ProductPrice, .attach = AttachmentOf(param)}, pay);
    });
}

void PaySDK::Pay(Enum_PayType type, const PayParam& param) {
    const std::string host = DEFINE::USER_CENTER_HOST.Get();
    const nlohmann::ordered_json order = {{"content", param.ProductName},
                                          {"money", std::to_string(param.ProductPrice)},
                                          {"attach", AttachmentOf(param)},
                                          {"game_id", DEFINE::GAME_ID.Get()},
                                          {"token", LoginHttp::TOKEN},
                                          {"server_time_url", host + "/systime"},
                                          {"url", host + order_paths[static_cast<size_t>(type)]}};
    NativeCalls::Shared().Call(
        "sdkPay", Concat(sdk_object, native_separator, sdk_answer, native_separator, static_cast<int>(type),
                         native_separator,
                         order.dump(-1, ' ', false, nlohmann::ordered_json::error_handler_t::replace)));
}

void PaySDK::QueryOrder(std::string_view order_id) {
    constexpr int32_t any_channel = 0;
    PayHttp::QueryOrder(any_channel, std::string(order_id), [](const std::string* answer) {
        if (const int32_t code = PayOrder::Read(answer).code; code != 0) PayHttp::ShowError(code);
    });
}

void PaySDK::ReportOrderComplete(const S2C_ChargeOff& order) {
    constexpr int32_t vivo = 3;
    if (order.pay_channel == vivo)
        NativeCalls::Shared().Call("reportOrderComplete", Concat(order.order_id, native_separator, "False"));
}

bool PaySDK::IsPaying() {
    return paying.has_value();
}

// By then the player may already look at another order.
void PaySDK::PayCallBack(std::string_view) {
    const std::optional<PayParam> paid = std::exchange(paying, std::nullopt);
    const Widget<ConfirmOrderUI> order = HallScreens::Held<ConfirmOrderUI>();
    if (!paid || !order || order->Shown() == *paid) CloseConfirmOrder();
    RechargeManager::Instance().SendRechargeQueryInventoryRelease();
}

}  // namespace game
