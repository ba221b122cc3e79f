#include "app/payment/store_adapter.h"

#include <algorithm>
#include <iterator>
#include <nlohmann/json.hpp>

#include "app/accounts/login_events.h"
#include "app/payment/pay_http.h"
#include "app/payment/recharge_manager.h"
#include "app/platform/sdk_manager.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/constants/define.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/io/native_calls.h"

namespace game {

using engine::Concat;
using engine::NativeCalls;
using Json = nlohmann::ordered_json;

namespace {

// What is waited for during a payment.
enum Awaited : int32_t { nobody, the_player, the_receipt };

constexpr std::string_view adapter_object = "StoreAdapter";  // hears the native side

std::string AddressOf(std::string_view method) {
    return Concat(adapter_object, native_separator, method);
}
std::string JsonText(const Json& json) {
    return json.dump(-1, ' ', false, Json::error_handler_t::replace);
}
std::vector<std::string> Fields(std::string_view answer) {
    std::vector<std::string> fields;
    for (size_t start = 0; start <= answer.size();) {
        const size_t end = std::min(answer.find(native_separator, start), answer.size());
        fields.emplace_back(answer.substr(start, end - start));
        start = end + 1;
    }
    return fields;
}

// What ties an order to the purchase.
tolvi::OrderedMap<std::string, std::string> Attachment(const PayParam& param) {
    return {{"rid", param.Rid}, {"type", param.Type}, {"tid", param.Tid}, {"sid", param.Sid}};
}

// What an order is made from.
struct Order {
    const PayParam& param;
    std::string money, attach;
    const std::string &open_id, &game_token;
};

// ---- what is asked of the payment service

Json ForVivo(const Order& order) {
    return {{"content", order.param.ProductName},
            {"money", order.money},
            {"attach", order.attach},
            {"game_id", DEFINE::GAME_ID.Get()},
            {"open_id", order.open_id}};
}
Json ForDouyin(const Order& order) {
    Json request = ForVivo(order);
    request["risk_control_info"] = NativeCalls::Shared().Call("getRiskControlInfo");
    request["token"] = order.game_token;
    return request;
}
Json ForMi(const Order& order) {
    return {{"openid", order.open_id}, {"game_id", DEFINE::GAME_ID.Get()}};
}
Json ForProduct(const Order& order) {
    return {{"game_id", DEFINE::GAME_ID.Get()}, {"product_name", order.param.ProductName}};
}
Json ForYYB(const Order& order) {
    return {{"game_id", DEFINE::GAME_ID.Get()},
            {"item_name", order.param.ProductName},
            {"midas_ext", order.attach}};
}
Json ForApple(const Order& order) {
    return {{"product_name", order.param.ProductName},
            {"attach", Concat(order.attach, "&price=", order.money)},
            {"game_id", DEFINE::GAME_ID.Get()},
            {"session_id", Store<UserCurrentDBVO>().session_id},
            {"product_id", order.param.Rid}};
}

// ---- what the store's code pays: made from the service's answer

std::string PayProduct(const Order& order, const Json&) {
    tolvi::OrderedMap<std::string, std::string> attachment = Attachment(order.param);
    attachment.Add("game_id", DEFINE::GAME_ID.Get());
    return Concat(order.param.Rid, native_separator, SDKManager::GetParamBody(attachment));
}
std::string PayData(const Order&, const Json& reply) {
    return JsonText(reply.at("data"));
}
std::string PayMi(const Order& order, const Json& reply) {
    return Concat(order.param.Rid, native_separator, order.money, native_separator,
                  reply.at("order_id").get<std::string>(), native_separator, order.attach);
}
std::string PayCompleted(const Order& order, const Json& reply) {
    const Json& data = reply.at("data");
    return JsonText({{"callback_url", data.at("callback_url")},
                     {"product_name", data.at("product_name")},
                     {"order", data.at("order")},
                     {"amount", order.money},
                     {"product_des", order.param.ProductName},
                     {"attach", order.attach}});
}
std::string PayYYB(const Order& order, const Json& reply) {
    const Json& data = reply.at("data");
    return JsonText({{"price", order.money},
                     {"product_id", order.param.Rid},
                     {"product_name", data.at("item_name")},
                     {"product_des", order.param.ProductName},
                     {"app_key", data.at("app_key")},
                     {"midas_ext", data.at("midas_ext")}});
}

// ---- what the store's code hears of the account

void TellSamsung(const RespLoginByAccount& account) {
    NativeCalls::Shared().Call("SetUserInfo", account.open_id);
}
void TellDouyin(const RespLoginByAccount& account) {
    NativeCalls::Shared().Call("SetDouYinAuthInfo", JsonText({{"open_id", account.open_id},
                                                              {"access_token", account.access_token}}));
}

}  // namespace

struct StoreAdapter::Row {
    std::string_view name;
    int32_t channel;   // at the user centre; 0: players sign in elsewhere
    bool tells_state;  // the first field of its answer to a login is 0 when that went well
    // Null where the store writes the order itself.
    const char* order_path;
    Json (*request)(const Order& order);
    std::string (*pay)(const Order& order, const Json& reply);
    const char* confirm_path = nullptr;  // hears of orders that the store has confirmed
    void (*signed_in)(const RespLoginByAccount& account) = nullptr;
    bool has_code = false;      // its accounts bring a code alone, for the second kind of login
    bool renews_token = false;  // before each payment
    bool asks_again = false;    // once the player has read why he could not sign in
    bool counts_players = true;
};

namespace {

constexpr StoreAdapter::Row stores[] = {
    {"huawei", 5, true, nullptr, nullptr, PayProduct, "/pay/huawei/confirm"},
    {"honor", 66, true, nullptr, nullptr, PayProduct, "/pay/honor/confirm"},
    {"mi", 4, true, "/pay/xiaomi/order", ForMi, PayMi},
    {"oppo", 2, false, "/pay/token/oppo/order", ForProduct, PayCompleted, nullptr, nullptr, false, true},
    {"samsung", 82, false, "/pay/token/samsung/order", ForProduct, PayCompleted, nullptr, TellSamsung},
    {"vivo", 3, false, "/pay/token/vivo/order", ForVivo, PayData},
    {"yyb", 76, false, "/pay/token/yyb/orderv2", ForYYB, PayYYB, nullptr, nullptr, false, false, false,
     false},
    {"douyin", 8, false, "/pay/token/douyin/v2/order", ForDouyin, PayData, nullptr, nullptr, false, false,
     true},
    {"douyin_2", 8, false, nullptr, nullptr, nullptr, nullptr, TellDouyin, true, false, true},
    // The phone itself takes the money, and brings a receipt.
    {"apple", 0, false, "/pay/token/ios/orderv2", ForApple, nullptr},
};

// What some stores do besides.
struct Service {
    std::string_view operation;
    std::vector<std::string_view> stores;
};
const Service services[] = {
    {"sdkExit", {"douyin", "douyin_2", "mi", "vivo", "yyb"}},
    {"userLogout", {"yyb"}},
    {"showRewardVideo", {"douyin", "douyin_2", "vivo", "yyb"}},
    {"jumpToComment", {"vivo"}},
    {"savePlayerRole", {"huawei"}},
    {"reportGameRole", {"douyin", "douyin_2"}},
    {"reportOnAccountRegister", {"douyin_2"}},
    {"reportOnAccountLogin", {"douyin_2"}},
    {"reportOnPay", {"douyin_2"}},
    {"reportOrderComplete", {"vivo"}},
    {"getTrackId", {"huawei"}},
};

// One store has accounts of several kinds, each with a channel of its own.
int32_t ChannelOf(const StoreAdapter::Row& store, const std::vector<std::string>& answer) {
    if (store.name != "yyb" || answer.size() < 4) return store.channel;
    return answer[3] == "9" ? 75 : answer[3] == "2" ? 77 : store.channel;
}

const StoreAdapter::Row& FindStore(std::string_view name) {
    const auto store = std::find_if(std::begin(stores), std::end(stores),
                                    [&](const StoreAdapter::Row& row) { return row.name == name; });
    if (store == std::end(stores))
        engine::Throw(engine::ErrorKind::Argument, Concat("there is no store ", name));
    return *store;
}

}  // namespace

StoreAdapter::StoreAdapter(std::string_view store) : row_(FindStore(store)) {
    NativeCalls& native = NativeCalls::Shared();
    const std::string self(adapter_object);
    native.Listen(self, "LoginCallBack", [this](std::string_view answer) { LoginCallBack(answer); });
    native.Listen(self, "PayCallBack", [this](std::string_view answer) { PayCallBack(answer); });
    native.Listen(self, "ConfirmOrderCallback",
                  [this](std::string_view answer) { ConfirmOrderCallback(answer); });
    native.Listen(self, "DoGetTokenAndSsoidCallBack",
                  [this](std::string_view answer) { TokenCallBack(answer); });
    native.Listen(self, "iOSPaySuccess", [this](std::string_view answer) { CheckReceipt(answer); });
    native.Listen(self, "iOSPayFail", [](std::string_view) {
        EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Raise(nobody);
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
    });
    native.Listen(self, "DyPlatformBackCallBack", [](std::string_view answer) {
        const std::vector<std::string> fields = Fields(answer);
        int32_t is_agreed = 0;
        if (fields.size() != 2) return;
        engine::ParseNumber(fields[0], is_agreed);
        LoginHttp::DyPlatformBack(is_agreed, fields[1]);
    });
}
StoreAdapter::~StoreAdapter() {
    NativeCalls::Shared().StopListening(adapter_object);
}

// ---- signing in

void StoreAdapter::Login() const {
    NativeCalls::Shared().Call("login", AddressOf("LoginCallBack"));
}

void StoreAdapter::LoginCallBack(std::string_view answer) {
    const std::vector<std::string> fields = Fields(answer);
    const size_t needed = row_.has_code ? 2 : 3;
    if (row_.channel == 0 || fields.size() < needed || (row_.tells_state && fields[0] != "0")) return;
    open_id_ = row_.has_code ? "" : fields[1];
    token_ = row_.has_code ? fields[1] : fields[2];
    const auto enter = [self = engine::Ref(this)](const RespLoginByAccount* reply) {
        if (!self) return;
        const auto again = [self] {
            if (self && self->row_.asks_again) self->Login();
        };
        if (LoginHttp::Failed(reply, LoginHttp::Then::Stay, again)) return;
        self->game_token_ = reply->token;
        self->account_id_ = reply->open_id;
        if (self->row_.has_code && reply->need_verify) {
            EVENT_DEFINE::AUTHENTICATION.Raise(true);
        } else {
            EVENT_DEFINE::GAME_LOGIN_AUTH.Raise(reply->authorization);
        }
        if (self->row_.signed_in) self->row_.signed_in(*reply);
        if (self->row_.counts_players)
            SDKManager::OnRegister(self->row_.name.substr(0, self->row_.name.find('_')));
    };
    const auto login = row_.has_code ? LoginHttp::LoginByChannelV2 : LoginHttp::LoginByChannel;
    login(ChannelOf(row_, fields), token_, open_id_, TrackRecord(), enter);
}

// Which advert has led the player here; nothing if the store doesn't know.
std::string StoreAdapter::TrackRecord() const {
    const Json track = Json::parse(Ask("getTrackId"), nullptr, false);
    if (!track.is_object()) return {};
    Json record = {{"device_type", 0}, {"device_id", ""}, {"channel", ""}, {"callback", ""},
                   {"taskid", ""},     {"subTaskId", ""}, {"RTAID", ""}};
    record.update(track);
    record["device_type"] = SDKManager::GetDeviceType();
    record["device_id"] = SDKManager::GetDeviceId_Game();
    return JsonText(record);
}

// ---- paying

void StoreAdapter::SdkPay(const PayParam& param) {
    if (!row_.pay && !row_.order_path) return;  // sold elsewhere
    if (!row_.renews_token) return HoldGoods(param, open_id_);
    wanted_ = param;
    NativeCalls::Shared().Call("doGetTokenAndSsoidOnPay", AddressOf("DoGetTokenAndSsoidCallBack"));
}

void StoreAdapter::TokenCallBack(std::string_view answer) {
    const std::vector<std::string> fields = Fields(answer);
    if (fields.size() == 2 && !wanted_.Rid.empty()) HoldGoods(std::exchange(wanted_, {}), fields[0]);
}

void StoreAdapter::HoldGoods(const PayParam& param, const std::string& open_id) const {
    RechargeManager::Instance().SendRechargeMoneyQuery(param, open_id, [self = engine::Ref(this), param] {
        if (self) self->Pay(param);
    });
}

void StoreAdapter::Pay(const PayParam& param) const {
    const auto order_of = [self = engine::Ref(this), param] {
        return Order{param, std::to_string(param.ProductPrice), SDKManager::GetParamBody(Attachment(param)),
                     self->open_id_, self->game_token_};
    };
    if (!row_.order_path) return PayWith(row_.pay(order_of(), {}));
    const auto fail = [](int32_t code) {
        PayHttp::ShowError(code);
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
    };
    const auto pay = [self = engine::Ref(this), order_of, fail](const std::string* answer) {
        if (!self) return;
        // Whatever is wrong with an order isn't for the log.
        const Json reply = Json::parse(answer ? *answer : "", nullptr, false);
        try {
            if (const int32_t code = reply.at("code"); code != 0) return fail(code);
            if (!self->row_.pay) return EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Raise(the_player);
            self->PayWith(self->row_.pay(order_of(), reply));
        } catch (const Json::exception&) {
            fail(PayHttp::no_answer);
        }
    };
    PayHttp::Post_2(row_.order_path, JsonText(row_.request(order_of())), pay);
}

void StoreAdapter::PayWith(const std::string& order) const {
    NativeCalls::Shared().Call("sdkPay", Concat(AddressOf("PayCallBack"), native_separator, order));
}

void StoreAdapter::PayCallBack(std::string_view answer) const {
    if (Fields(answer).size() == 2) RechargeManager::Instance().SendRechargeQueryInventoryRelease();
}

// Of a payment that the phone has taken: receipt, product, order.
void StoreAdapter::CheckReceipt(std::string_view answer) const {
    EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Raise(the_receipt);
    const Json request = {{"data", Fields(answer).front()},
                          {"session_id", Store<UserCurrentDBVO>().session_id},
                          {"game_id", DEFINE::GAME_ID.Get()}};
    PayHttp::Post_2("/pay/ios/callbackv2", JsonText(request), [](const std::string* text) {
        EVENT_DEFINE::SHOW_PAY_STATE_WAITING.Raise(nobody);
        // Good or not, the payment is over.
        RechargeManager::Instance().SendRechargeQueryInventoryRelease();
        const Json reply = Json::parse(text ? *text : "", nullptr, false);
        const Json code = reply.is_object() ? reply.value("code", Json()) : Json();
        if (code != 0)
            PayHttp::ShowError(code.is_number_integer() ? code.get<int32_t>() : PayHttp::no_answer);
    });
}

void StoreAdapter::ConfirmOrderCallback(std::string_view answer) const {
    const std::vector<std::string> fields = Fields(answer);
    if (row_.confirm_path && fields.size() >= 2 && fields[0] == "-1")
        PayHttp::Post_2(row_.confirm_path, fields[1], [](const std::string*) {});
}

// ---- what else there is

std::string StoreAdapter::Ask(std::string_view operation, std::string_view argument) const {
    const auto service = std::ranges::find(services, operation, &Service::operation);
    const bool is_known = std::ranges::find(service->stores, row_.name) != service->stores.end();
    return is_known ? NativeCalls::Shared().Call(operation, argument) : std::string();
}

void StoreAdapter::Exit() const {
    Ask("sdkExit", AddressOf("ExitCallBack"));
}
void StoreAdapter::UserLogout() const {
    Ask("userLogout", AddressOf("LoginCallBack"));
}
void StoreAdapter::ShowRewardVideo() const {
    Ask("showRewardVideo", AddressOf("ShowRewardVideoCallBack"));
}
void StoreAdapter::JumpToComment() const {
    Ask("jumpToComment");
}
void StoreAdapter::SavePlayerRole() const {
    Ask("savePlayerRole", JsonText({{"roleId", ""}, {"roleName", ""}, {"serverName", ""}, {"serverId", ""}}));
}
void StoreAdapter::ReportGameRole() const {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    Ask("reportGameRole", JsonText({{"gameUserId", std::to_string(player.user_id)},
                                    {"roleID", std::to_string(player.session_id)},
                                    {"roleName", player.name}}));
}
void StoreAdapter::ReportOnAccountRegister() const {
    Ask("reportOnAccountRegister", account_id_);
}
void StoreAdapter::ReportOnAccountLogin() const {
    Ask("reportOnAccountLogin", account_id_);
}
void StoreAdapter::ReportOnPay(std::string_view json) const {
    Json report = Json::parse(json, nullptr, false);
    if (!report.is_object()) return;
    report["gameUserId"] = account_id_;
    report["gameRoleId"] = Store<UserCurrentDBVO>().session_id;
    Ask("reportOnPay", JsonText(report));
}
void StoreAdapter::ReportOrderComplete(std::string_view order_id, bool is_again) const {
    Ask("reportOrderComplete", Concat(order_id, native_separator, is_again ? "True" : "False"));
}
std::string StoreAdapter::GetTrackId(std::string_view text) const {
    return Ask("getTrackId", text);
}

}  // namespace game
