#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>

#include "app/accounts/login_type.h"
#include "base/serialization/record.h"
#include "engine/core/callback.h"

namespace game {

// What the user centre answers. 0 is a success; other codes are for LoginHttp::ShowError.
struct RespNone {
    int32_t code = 0;
    int64_t time = 0;  // the server's, in ms

    static const tolvi::RecordType Type;
};
struct RespQuickRegister {
    int32_t code = 0;
    int64_t time = 0;
    std::string account;
    std::string pwd;

    static const tolvi::RecordType Type;
};
struct RespLoginAuth {
    int32_t code = 0;
    int64_t time = 0;
    std::string authorization;
    std::string value;

    static const tolvi::RecordType Type;
};
struct RespLoginByAccount {
    int32_t code = 0;
    int64_t time = 0;
    std::string nickname;
    std::string img;
    bool has_wechat = false;
    bool has_qq = false;
    bool has_phone = false;
    bool has_account = false;
    std::string token;
    bool need_verify = false;   // the player has to show an identity card first
    std::string authorization;  // whom the game server lets in
    std::string open_id;
    std::string access_token;  // LoginByChannelV2 alone

    static const tolvi::RecordType Type;
};

// The client of the user centre: accounts, apart from the game server. Each operation sends one request, and
// answers later, always and once. Main thread only.
//
//     LoginHttp::LoginByAccount(name, password, Bind<&LoginUI::OnLogin>(this));
//     void LoginUI::OnLogin(const RespLoginByAccount* reply) {
//         if (LoginHttp::Failed(reply)) return;  // the player was told
//         ...
class LoginHttp {
  public:
    // Null when no answer came that makes sense: the same as code 99.
    template <class Reply>
    using CallBack = engine::Callback<void(const Reply* reply)>;
    using LoginCallBack = CallBack<RespLoginByAccount>;

    // The user centre's, of the account that is signed in. Never log it.
    static inline std::string TOKEN;
    // Of the latest answer, in ms.
    static inline std::string serverTime;
    static inline double timeout = 15;  // seconds, for all of a request

    // A successful one sets TOKEN and is kept in LoginDB before it is answered.
    static void LoginByAccount(const std::string& account, const std::string& pwd, LoginCallBack callback);
    static void LoginByPhone(const std::string& phone, const std::string& code, LoginCallBack callback);
    static void LoginByQQ(const std::string& open_id, const std::string& icon, const std::string& nick,
                          LoginCallBack callback);
    static void LoginByWX(const std::string& code, LoginCallBack callback);
    static void LoginByWX_Windows(const std::string& state, LoginCallBack callback);
    static void LoginByTapTap(const std::string& code, LoginCallBack callback);
    static void LoginByTapTapPC(const std::string& code, LoginCallBack callback);
    static void LoginByChannel(int32_t channel, const std::string& token, const std::string& open_id,
                               const std::string& args, LoginCallBack callback);
    static void LoginByChannelV2(int32_t channel, const std::string& token, const std::string& open_id,
                                 const std::string& args, LoginCallBack callback);

    static void SendSmsLogin(const std::string& phone, CallBack<RespNone> callback);
    static void QuickRegister(CallBack<RespQuickRegister> callback);
    static void RegisterAccount(const std::string& account, const std::string& pwd,
                                CallBack<RespNone> callback);

    // A successful one of these sets TOKEN. All but the first are about the account that is signed in.
    static void GetTokenInfo(const std::string& token, LoginCallBack callback);
    static void BindAccount(const std::string& account, const std::string& pwd, LoginCallBack callback);
    static void BindPhone(const std::string& phone, const std::string& code, LoginCallBack callback);
    static void IdcardVerify(const std::string& idcard, const std::string& name, LoginCallBack callback);
    static void DelAccount(LoginCallBack callback);

    static void LoginAuthorization(CallBack<RespLoginAuth> callback);
    static void SendSmsBind(const std::string& phone, CallBack<RespNone> callback);

    // Facts about the device. Nobody waits for an answer.
    static void LoginCenterActive();
    static void SendChannelAttribution();
    static void SendDeviceInfo();
    static void DyPlatformBack(int32_t is_agree, const std::string& extra_json);

    // For what has no operation here: signed like the others, or by a query such as "a=1". The body comes as
    // it is; null when there is none.
    using TextCallBack = engine::Callback<void(const std::string* text)>;
    static void Post(const std::string& path, const std::string& json, TextCallBack callback,
                     int64_t time = 0);  // to sign with, in ms; 0: this device's
    // What the user centre's clock says.
    static void AskTime(CallBack<RespNone> callback);
    static void Get(const std::string& path, const std::string& query, TextCallBack callback);

    // Tells the player what a code means, on whichever screen listens to "GAME_LOGIN_SHOW_ERROR" with
    // (std::string text, bool is_open_login_ui, Callback<void()> callback).
    static std::string ErrorText(int32_t code);
    enum class Then { Stay, OpenLoginUI };
    static void ShowError(int32_t code, Then then, engine::Callback<void()> callback = {});
    // Answers whether it is a failure, which the player is told then.
    template <class Reply>
    static bool Failed(const Reply* reply, Then then = Then::OpenLoginUI,
                       engine::Callback<void()> callback = {}) {
        constexpr int32_t no_answer = 99;
        const int32_t code = reply ? reply->code : no_answer;
        if (code != 0) ShowError(code, then, std::move(callback));
        return code != 0;
    }

    static std::string_view GetLoginTypeByType(int32_t type);
};

}  // namespace game
