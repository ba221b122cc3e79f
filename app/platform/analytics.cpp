#include "app/platform/analytics.h"

#include <cmath>
#include <cstdlib>
#include <nlohmann/json.hpp>
#include <string>

#include "app/platform/sdk_manager.h"
#include "config/constants/define.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/native_calls.h"

namespace game {

using nlohmann::json;

namespace {

constexpr const char* listener = "GravityEngine";

void TellNative(std::string_view operation, std::string_view argument = {}) {
    engine::NativeCalls::Shared().Call(operation, argument);
}

std::string JsonText(const json& object) {
    return object.dump(-1, ' ', false, json::error_handler_t::replace);
}

// A field as a text, whatever it is.
std::string FieldText(const json& object, const char* name) {
    const auto field = object.find(name);
    if (field == object.end() || field->is_null()) return {};
    return field->is_string() ? field->get<std::string>() : field->dump();
}

}  // namespace

GravityEngineScriptSDK::GravityEngineScriptSDK() {
    engine::NativeCalls& native = engine::NativeCalls::Shared();
    native.Listen(listener, "onSuccess", [this](std::string_view) {
        state_ = State::Started;
        Flush();
    });
    native.Listen(listener, "onFailed", [this](std::string_view problem) {
        state_ = State::Off;
        engine::LogWarning("the analytics service does not start: ", problem);
    });
}

void GravityEngineScriptSDK::Init() {
    if (state_ != State::Off) return;
    state_ = State::Starting;
    const json settings = {{"client_id", SDKManager::GetDeviceId_Game()},
                           {"channel", std::string(DEFINE::channel_value)}};
    TellNative("gravityInitialize", engine::Concat(listener, "~", JsonText(settings)));
}

void GravityEngineScriptSDK::TrackRegister() {
    Init();
    TellNative("gravityTrackRegister");
}

void GravityEngineScriptSDK::TrackPayEvent(std::string_view purchase) {
    Init();
    const json facts = json::parse(purchase, nullptr, false);
    if (!facts.is_object()) return engine::LogWarning("a purchase that is no JSON object");
    const double price = std::strtod(FieldText(facts, "price").c_str(), nullptr);
    const json event = {{"amount", static_cast<int32_t>(std::lround(price * 100))},
                        {"currency", "CNY"},
                        {"order_id", FieldText(facts, "orderId")},
                        {"reason", FieldText(facts, "productName")},
                        {"method", FieldText(facts, "paymentType")}};
    TellNative("gravityTrackPay", JsonText(event));
}

void GravityEngineScriptSDK::Track(std::string_view event, std::string_view properties) {
    Init();
    TellNative("gravityTrack", engine::Concat(event, "~", properties));
}

void GravityEngineScriptSDK::Flush() {
    TellNative("gravityFlush");
}

void GDTSDK::OnRegister(std::string_view login_type) {
    TellNative("OnRegister", login_type);
}
void GDTSDK::OnLoginSuccess(std::string_view login_type) {
    TellNative("onLogin", login_type);
}
void GDTSDK::onPaySuccess(std::string_view purchase) {
    TellNative("onPurchase", purchase);
}

}  // namespace game

INSTANCE(game::GravityEngineScriptSDK)
