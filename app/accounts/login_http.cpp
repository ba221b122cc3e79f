#include "app/accounts/login_http.h"

#include <array>
#include <nlohmann/json.hpp>
#include <utility>
#include <vector>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/platform/device_info.h"
#include "app/platform/sdk_manager.h"
#include "app/text/text_of.h"
#include "base/md5_utils.h"
#include "base/serialization/own_records.h"
#include "base/storage/json_manager.h"
#include "base/utils.h"
#include "config/constants/define.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/http.h"

namespace game {

using engine::Concat;

namespace {

// A request as JSON, in the order in which it is written.
using Json = nlohmann::ordered_json;
using Form = std::vector<std::pair<std::string, std::string>>;

enum class Signed { Yes, No };

std::string JsonText(const Json& request) {
    return request.dump(-1, ' ', false, Json::error_handler_t::replace);
}

Form FormOfText(const std::string& data, Signed is_signed, int64_t now = 0) {
    const std::string time = Concat(now != 0 ? now : tolvi::Utils::GetCurrentMillisecond());
    Form form = {{"data", data}, {"time", time}};
    // Tells the user centre that all has arrived; it proves nothing.
    if (is_signed == Signed::Yes) form.emplace_back("sign", tolvi::MD5Utils::hex_md5(data + time));
    return form;
}

Form FormOf(const Json& request, Signed is_signed) {
    return FormOfText(JsonText(request), is_signed);
}

enum class Wants { Success, AnyAnswer };
// Logs the path alone: requests and answers hold passwords and tokens.
void Send(const std::string& path, engine::HttpRequest request, Wants wants, LoginHttp::TextCallBack done) {
    request.timeout = LoginHttp::timeout;
    request.most_bytes = 1 << 20;
    request.done = [path, wants, done = std::move(done)](const engine::HttpReply& reply) {
        if (!reply.Ok()) engine::LogWarning("user centre ", path, ": ", reply.status, " ", reply.problem);
        const std::string text(reply.body.begin(), reply.body.end());
        const bool counts = reply.Ok() || (wants == Wants::AnyAnswer && reply.status != 0);
        if (done) done(counts ? &text : nullptr);
    };
    engine::HttpClient::Shared().Send(std::move(request));
}

void PostForm(const std::string& path, Form form, LoginHttp::TextCallBack done) {
    Send(path,
         {.method = engine::HttpRequest::Method::Post,
          .url = DEFINE::USER_CENTER_HOST.Get() + path,
          .form = std::move(form)},
         Wants::Success, std::move(done));
}

template <class Reply>
std::optional<Reply> Parse(const std::string& path, const std::string& text) {
    // The parser's complaint may hold a part of the text, which is not for the log.
    try {
        return tolvi::JsonManager::StringToVO<Reply>(text);
    } catch (const std::exception&) {
        engine::LogWarning("user centre ", path, ": the answer makes no sense");
        return {};
    }
}

template <class Reply>
void Ask(const std::string& path, Form form, LoginHttp::CallBack<Reply> callback) {
    PostForm(path, std::move(form), [path, callback = std::move(callback)](const std::string* text) {
        const std::optional<Reply> reply = text ? Parse<Reply>(path, *text) : std::nullopt;
        if (reply) LoginHttp::serverTime = Concat(reply->time);
        if (callback) callback(reply ? &*reply : nullptr);
    });
}
template <class Reply>
void Ask(const std::string& path, const Json& request, LoginHttp::CallBack<Reply> callback) {
    Ask(path, FormOf(request, Signed::Yes), std::move(callback));
}

// Takes over the token that a success brings.
LoginHttp::LoginCallBack KeepToken(LoginHttp::LoginCallBack callback) {
    return [callback = std::move(callback)](const RespLoginByAccount* reply) {
        if (reply && reply->code == 0) LoginHttp::TOKEN = reply->token;
        if (callback) callback(reply);
    };
}

struct Account {
    E_LOGIN_TYPE type;
    std::string name = {};  // empty: what the user centre calls it
    std::string password = {};
};

// Keeps the account that a success brings.
LoginHttp::LoginCallBack KeepAccount(const Account& account, LoginHttp::LoginCallBack callback) {
    return KeepToken([account, callback = std::move(callback)](const RespLoginByAccount* reply) {
        if (reply && reply->code == 0) {
            LoginDB::Instance().Login(account.name.empty() ? reply->nickname : account.name, account.password,
                                      reply->token, static_cast<int32_t>(account.type));
        }
        if (callback) callback(reply);
    });
}

// Tells who counts players that there may be a new one.
LoginHttp::LoginCallBack Count(E_LOGIN_TYPE type, LoginHttp::LoginCallBack callback) {
    return [type, callback = std::move(callback)](const RespLoginByAccount* reply) {
        if (reply && reply->code == 0) {
            const std::string_view name = LoginHttp::GetLoginTypeByType(static_cast<int32_t>(type));
            SDKManager::OnRegister(name);
            SDKManager::SetLoginSuccessBusiness(name);
        }
        if (callback) callback(reply);
    };
}

void SignIn(const std::string& path, const Json& request, const Account& account,
            LoginHttp::LoginCallBack callback) {
    SDKManager::OnEventObject("eventID_6", JsonText({{"login_type", static_cast<int32_t>(account.type)}}));
    Ask(path, request, KeepAccount(account, std::move(callback)));
}

void SignInByChannel(const std::string& path, int32_t channel, const std::string& token,
                     const std::string& open_id, const std::string& args, LoginHttp::LoginCallBack callback) {
    const Json request = {{"channel", channel},
                          {"token", token},
                          {"open_id", open_id},
                          {"source", DEFINE::channel_value},
                          {"args", args}};
    SignIn(path, request, {.type = E_LOGIN_TYPE{channel}}, std::move(callback));
}

}  // namespace

// ---- answers

RECORD(RespNone, code, time);
RECORD(RespQuickRegister, code, time, account, pwd);
RECORD(RespLoginAuth, code, time, authorization, value);
RECORD(RespLoginByAccount, code, time, nickname, img, has_wechat, has_qq, has_phone, has_account, token,
       need_verify, authorization, open_id, access_token);

// ---- sign-ins

void LoginHttp::LoginByAccount(const std::string& account, const std::string& pwd, LoginCallBack callback) {
    SignIn("/account/loginbyaccount", {{"account", account}, {"pwd", pwd}},
           {.type = E_LOGIN_TYPE::ACCOUNT, .name = account, .password = pwd}, std::move(callback));
}

void LoginHttp::LoginByPhone(const std::string& phone, const std::string& code, LoginCallBack callback) {
    SignIn("/account/loginbyphone", {{"phone", phone}, {"code", code}, {"source", DEFINE::channel_value}},
           {.type = E_LOGIN_TYPE::PHONE}, Count(E_LOGIN_TYPE::PHONE, std::move(callback)));
}

void LoginHttp::LoginByQQ(const std::string& open_id, const std::string& icon, const std::string& nick,
                          LoginCallBack callback) {
    const Json request = {{"id", open_id}, {"img", icon}, {"nick", nick}, {"source", DEFINE::channel_value}};
    SignIn("/account/loginbyqq", request, {.type = E_LOGIN_TYPE::QQ},
           Count(E_LOGIN_TYPE::QQ, std::move(callback)));
}

void LoginHttp::LoginByWX(const std::string& code, LoginCallBack callback) {
    SignIn("/account/loginbywechat", {{"code", code}, {"source", DEFINE::channel_value}},
           {.type = E_LOGIN_TYPE::WECHAT}, Count(E_LOGIN_TYPE::WECHAT, std::move(callback)));
}

void LoginHttp::LoginByWX_Windows(const std::string& state, LoginCallBack callback) {
    Ask("/wx/login/result", Form{{"state", state}},
        KeepAccount({.type = E_LOGIN_TYPE::WECHAT}, std::move(callback)));
}

void LoginHttp::LoginByTapTap(const std::string& code, LoginCallBack callback) {
    LoginByTapTapPC(code, Count(E_LOGIN_TYPE::TAPTAP, std::move(callback)));
}

void LoginHttp::LoginByTapTapPC(const std::string& code, LoginCallBack callback) {
    SignIn("/account/loginbytaptap", {{"code", code}, {"source", DEFINE::channel_value}},
           {.type = E_LOGIN_TYPE::TAPTAP}, std::move(callback));
}

void LoginHttp::LoginByChannel(int32_t channel, const std::string& token, const std::string& open_id,
                               const std::string& args, LoginCallBack callback) {
    SignInByChannel("/account/channellogin", channel, token, open_id, args, std::move(callback));
}

void LoginHttp::LoginByChannelV2(int32_t channel, const std::string& token, const std::string& open_id,
                                 const std::string& args, LoginCallBack callback) {
    SignInByChannel("/account/channelloginv2", channel, token, open_id, args, std::move(callback));
}

// ---- before there is an account

void LoginHttp::SendSmsLogin(const std::string& phone, CallBack<RespNone> callback) {
    Ask("/account/sendsmslogin", Json{{"phone", phone}}, std::move(callback));
}

void LoginHttp::QuickRegister(CallBack<RespQuickRegister> callback) {
    Ask("/account/quick", Json::object(), std::move(callback));
}

void LoginHttp::RegisterAccount(const std::string& account, const std::string& pwd,
                                CallBack<RespNone> callback) {
    Ask("/account/reigstbyaccount", Json{{"account", account}, {"pwd", pwd}}, std::move(callback));
}

// ---- with a token

void LoginHttp::GetTokenInfo(const std::string& token, LoginCallBack callback) {
    Ask("/token/tokeninfo", Json{{"token", token}}, KeepToken(std::move(callback)));
}

void LoginHttp::BindAccount(const std::string& account, const std::string& pwd, LoginCallBack callback) {
    Ask("/token/bindaccount", Json{{"token", TOKEN}, {"account", account}, {"pwd", pwd}},
        KeepToken(std::move(callback)));
}

void LoginHttp::BindPhone(const std::string& phone, const std::string& code, LoginCallBack callback) {
    Ask("/token/bindphone", Json{{"token", TOKEN}, {"phone", phone}, {"code", code}},
        KeepToken(std::move(callback)));
}

void LoginHttp::IdcardVerify(const std::string& idcard, const std::string& name, LoginCallBack callback) {
    SDKManager::OnEventObject("eventID_8", JsonText({{"idcard_verify", 1}}));
    Ask("/token/idcardverify", Json{{"token", TOKEN}, {"idcard", idcard}, {"name", name}},
        KeepToken(std::move(callback)));
}

void LoginHttp::DelAccount(LoginCallBack callback) {
    Ask("/token/delaccount", Json{{"token", TOKEN}}, KeepToken(std::move(callback)));
}

void LoginHttp::LoginAuthorization(CallBack<RespLoginAuth> callback) {
    Ask("/token/authorization", Json{{"token", TOKEN}}, std::move(callback));
}

void LoginHttp::SendSmsBind(const std::string& phone, CallBack<RespNone> callback) {
    Ask("/token/semdsmsbind", Json{{"token", TOKEN}, {"phone", phone}}, std::move(callback));
}

// ---- facts

void LoginHttp::LoginCenterActive() {
    const Json request = {{"key", SDKManager::GetDeviceIdInfo()}, {"channel_str", DEFINE::login_id}};
    PostForm("/account/active", FormOf(request, Signed::Yes), {});
}

void LoginHttp::SendChannelAttribution() {
    const Json request = {{"platform", "android"},
                          {"oaid", SDKManager::GetDevice_OAID()},
                          {"android_id", ""},
                          {"idfa", ""},
                          {"idfv", SDKManager::GetDevice_IDFV()},
                          {"device_model", DeviceInfo::DeviceModel},
                          {"os_version", DeviceInfo::GetOperatingSystem()}};
    PostForm("/attribution/active", FormOf(request, Signed::Yes), {});
}

void LoginHttp::SendDeviceInfo() {
    const Json request = {{"device_id_game", SDKManager::GetDeviceId_Game()},
                          {"device_id_reyun", SDKManager::GetDeviceId_ReYun()},
                          {"device_brand", DeviceInfo::DeviceBrand},
                          {"device_model", DeviceInfo::DeviceModel},
                          {"device_android_version", DeviceInfo::DeviceAndroidVersion}};
    PostForm("/p", FormOf(request, Signed::No), {});
}

void LoginHttp::DyPlatformBack(int32_t is_agree, const std::string& extra_json) {
    PostForm("/dyplatform/back", FormOf({{"is_agree", is_agree}, {"extra_json", extra_json}}, Signed::No),
             {});
}

// ---- anything else

void LoginHttp::Post(const std::string& path, const std::string& json, TextCallBack callback, int64_t time) {
    PostForm(path, FormOfText(json.empty() ? "{}" : json, Signed::Yes, time), std::move(callback));
}

void LoginHttp::AskTime(CallBack<RespNone> callback) {
    Ask("/systime", Form(), std::move(callback));
}

void LoginHttp::Get(const std::string& path, const std::string& query, TextCallBack callback) {
    const std::string mark = query.empty() ? "" : "?";
    Send(path, {.url = Concat(DEFINE::USER_CENTER_HOST.Get(), path, mark, query)}, Wants::AnyAnswer,
         std::move(callback));
}

// ---- errors

std::string LoginHttp::ErrorText(int32_t code) {
    // Others have only the text of an error of the game server.
    const bool has_tip = code == 1 || (code >= 3 && code <= 18) || (code >= 20 && code <= 29) || code == 31 ||
                         code == 32 || code == 99;
    const std::string key = code == 2 ? "KEY_ERROR_1" : Concat(has_tip ? "CASE_TIPS_" : "KEY_ERROR_", code);
    return TextOf(key);
}

void LoginHttp::ShowError(int32_t code, Then then, engine::Callback<void()> callback) {
    const std::string text = ErrorText(code);
    // A new sign-in would not help.
    if ((code >= 21 && code <= 28) || code == 32) then = Then::Stay;
    EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR.Raise(text, then == Then::OpenLoginUI, callback);
    SDKManager::OnEventObject("eventID_5", JsonText({{"http_failure", text}}));
}

std::string_view LoginHttp::GetLoginTypeByType(int32_t type) {
    static constexpr std::string_view names[] = {
        "phone", "wechat", "qq",     "account", "taptap",  "vivo", "douyin",   "oppo",     "huawei",
        "honor", "phone",  "yyb_qq", "yyb_wx",  "qq_game", "mi",   "taptappc", "lenovopc", "samsung"};
    return type >= 0 && type < static_cast<int32_t>(std::size(names)) ? names[type] : names[0];
}

}  // namespace game
