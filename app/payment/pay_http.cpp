#include "app/payment/pay_http.h"

#include <nlohmann/json.hpp>

#include "app/platform/sdk_manager.h"
#include "app/scenes/scene_dialogs.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"

namespace game {

using Json = nlohmann::ordered_json;

RECORD(PayOrder, code, time, trade_no);

PayOrder PayOrder::Read(const std::string* answer) {
    const PayOrder none{.code = PayHttp::no_answer};
    // The parser's complaint may hold a part of the order.
    try {
        return answer ? tolvi::JsonManager::StringToVO<PayOrder>(*answer).value_or(none) : none;
    } catch (const std::exception&) {
        return none;
    }
}

void PayHttp::Post_2(const std::string& path, const std::string& json, const TextCallBack& callback) {
    LoginHttp::AskTime([path, json, callback](const RespNone* clock) {
        if (clock && clock->code == 0) return LoginHttp::Post(path, json, callback, clock->time);
        // The caller reads why.
        const std::string refusal = clock ? Json{{"code", clock->code}}.dump() : std::string();
        callback(clock ? &refusal : nullptr);
    });
}

namespace {

void PostRequest(const std::string& path, const Json& request, const PayHttp::TextCallBack& callback) {
    PayHttp::Post_2(path, request.dump(-1, ' ', false, Json::error_handler_t::replace), callback);
}

}  // namespace

void PayHttp::GetPayParam(const std::string& path, const Wanted& wanted, const TextCallBack& callback) {
    const Json request = {{"content", wanted.content}, {"money", std::to_string(wanted.money)},
                          {"attach", wanted.attach},   {"game_id", DEFINE::GAME_ID.Get()},
                          {"token", LoginHttp::TOKEN}, {"id", 0}};
    PostRequest(path, request, callback);
}

void PayHttp::GetPayParam_Huawei(const std::string& product_name, const TextCallBack& callback) {
    PostRequest("/pay/token/huawei/order",
                {{"game_id", DEFINE::GAME_ID.Get()}, {"item_name", product_name}, {"midas_ext", ""}},
                callback);
}

void PayHttp::GetPayParam_QQGame(const QQGameOrder& order, const TextCallBack& callback) {
    PostRequest("/pay/token/qqpc/order",
                {{"content", order.wanted.content},
                 {"money", std::to_string(order.wanted.money)},
                 {"attach", order.wanted.attach},
                 {"game_id", DEFINE::GAME_ID.Get()},
                 {"openid", order.openid},
                 {"openkey", order.openkey},
                 {"pf", order.pf},
                 {"pfkey", order.pfkey},
                 {"goodsmeta", order.goodsmeta},
                 {"goodsurl", order.goodsurl}},
                callback);
}

void PayHttp::Renewal_QQGame(const std::string& openid, const std::string& openkey, const std::string& pf,
                             const TextCallBack& callback) {
    // The service's own address ends with a blank.
    PostRequest("/token/qqpc/renewal%20", {{"openid", openid}, {"openkey", openkey}, {"pf", pf}}, callback);
}

void PayHttp::QueryOrder(int32_t pay_channel, const std::string& order_id, const TextCallBack& callback) {
    const Json request = {{"pay_channel", pay_channel}, {"order_id", order_id}};
    PostRequest("/pay/query/order", request, callback);
}

void PayHttp::ShowError(int32_t code) {
    const std::string text = LoginHttp::ErrorText(code);
    SceneDialogs::ShowError(text);
    SDKManager::OnEventObject("eventID_5", Json{{"http_failure", text}}.dump());
}

}  // namespace game
