#include "app/payment/pay_sdk.h"

#include <nlohmann/json.hpp>
#include <optional>

#include "app/payment/pay_http.h"
#include "app/payment/recharge_manager.h"
#include "app/platform/sdk_manager.h"
#include "base/storage/json_manager.h"
#include "engine/core/text.h"
#include "engine/io/native_calls.h"
#include "ui/canvases/hall_screens.h"
#include "ui/payment/confirm_order_ui.h"

namespace game {

namespace {

using engine::Concat;
using engine::NativeCalls;

constexpr char separator = '~';
constexpr const char* object = "SDKManager";
constexpr const char* method = "PayCallBack";

// From the order until the native side has answered: a second one would be paid as well.
bool is_paying = false;

struct Service {
    const char* order_path;
    const char* name;
};
constexpr Service services[] = {{"/pay/token/wx/order", "weixinpay"}, {"/pay/token/ali/order", "alipay"}};

std::optional<PayOrder> ReadOrder(const std::string& text) {
    // The parser's complaint may hold a part of the order.
    try {
        return tolvi::JsonManager::StringToVO<PayOrder>(text);
    } catch (const std::exception&) {
        return {};
    }
}

// There's no cashier on a desktop. A server that gives its goods away takes an order for paid; any other one
// refuses, and nothing is bought.
std::string PayOnDesktop(std::string_view request) {
    const size_t json = request.find('{');
    const std::string order(json == std::string_view::npos ? "{}" : request.substr(json));
    const std::string address(request.substr(0, request.find(separator, request.find(separator) + 1)));
    const std::string paid =
        nlohmann::json{{"trade_no", ReadOrder(order).value_or(PayOrder()).trade_no}}.dump();
    PayHttp::Post("/pay/desktop/paid", paid, [address](const std::string* answer) {
        NativeCalls::Shared().Answer(address, answer ? "done" : "failed");
    });
    return {};
}

}  // namespace

void PaySDK::Connect() {
    NativeCalls::Shared().Listen(object, method, &PaySDK::PayCallBack);
    NativeCalls::Shared().Define("sdkPay_2", PayOnDesktop);
}

void PaySDK::OpenConfirmOrder(const PayParam& param) {
    HallScreens::OpenAnywhere<ConfirmOrderUI>([param](ConfirmOrderUI& screen) { screen.Open(param); });
}

void PaySDK::CloseConfirmOrder() {
    HallScreens::Held<ConfirmOrderUI>().SetActive(false);
}

void PaySDK::SdkPay(Enum_PayType type, const PayParam& param) {
    if (is_paying) return;
    const auto fail = [](int32_t code) {
        is_paying = false;
        PayHttp::ShowError(code);
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
    };
    const auto pay = [type, fail](const std::string* answer) {
        constexpr int32_t no_answer = 99;
        const std::optional<PayOrder> order = answer ? ReadOrder(*answer) : std::nullopt;
        if (!order) return fail(no_answer);
        if (order->code != 0) return fail(order->code);
        NativeCalls::Shared().Call("sdkPay_2", Concat(object, separator, method, separator,
                                                      static_cast<int>(type), separator, *answer));
    };
    RechargeManager::Instance().SendRechargeMoneyQuery(param, "", [type, param, pay] {
        is_paying = true;
        const std::string attachment = SDKManager::GetParamBody(
            {{"rid", param.Rid}, {"type", param.Type}, {"tid", param.Tid}, {"sid", param.Sid}});
        PayHttp::GetPayParam(
            services[static_cast<size_t>(type)].order_path,
            {.content = param.ProductName, .money = param.ProductPrice, .attach = attachment}, pay);
    });
}

void PaySDK::PayCallBack(std::string_view) {
    is_paying = false;
    CloseConfirmOrder();
    RechargeManager::Instance().SendRechargeQueryInventoryRelease();
}

}  // namespace game
