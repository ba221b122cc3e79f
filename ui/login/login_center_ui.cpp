#include "ui/login/login_center_ui.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/accounts/window_login_tools.h"
#include "app/platform/sdk_manager.h"
#include "config/constants/define.h"
#include "engine/io/native_calls.h"
#include "engine/io/preferences.h"
#include "engine/templates/fields.h"
#include "ui/login/login_ui.h"

namespace game {

FIELDS(LoginCenterUI, btn_back, btn_phone, btn_account, In(phone_go, input_phone, input_code, btn_phone_code),
       In(account_go, input_account, btn_account_select, input_pwd, btn_eye_open, btn_eye_close,
          btn_forget_pwd),
       toggle_agreement, btn_user_agreement, btn_privicy, btn_login, btn_register, btn_wechat, btn_qq,
       btn_taptap, accountDropdown);

namespace {

constexpr std::string_view agreement_key = "agreementSwitchKey";
constexpr double browser_patience = 30;  // seconds

}  // namespace

void LoginCenterUI::OnShow() {
    PhoneCodeScreen::OnShow();
    Listen(btn_back, [this] {
        Close();
        loginUI->loginSelectAccount->Open();
    });
    Listen(btn_login, Bind<&LoginCenterUI::Login>(this));
    Listen(btn_phone, [this] { SetLoginMode(E_LOGIN_MODE::PHONE); });
    Listen(btn_account, [this] { SetLoginMode(E_LOGIN_MODE::ACCOUNT); });
    Listen(btn_register, [this] { loginUI->loginRegister->Open(); });
    Listen(btn_forget_pwd, [this] {
        if (HasAgreed()) loginUI->loginForget->Open();  // which signs in, too
    });
    Listen(btn_phone_code, Bind<&LoginCenterUI::SendCode>(this));
    Listen(btn_eye_open, [this] { Password().Show(false); });
    Listen(btn_eye_close, [this] { Password().Show(true); });
    Listen(btn_account_select, [this] { accountDropdown->Flip(); });
    Listen(btn_user_agreement, Bind<&SDKManager::UserAgreementBtnOnclick>());
    Listen(btn_privicy, Bind<&SDKManager::PrivacyPolicyBtnOnClick>());
    Listen(btn_qq, [this] { AskPlatform(btn_qq, &SDKManager::QQLogin, "QQLoginCallBack"); });
    Listen(btn_wechat, Bind<&LoginCenterUI::AskWX>(this));
    Listen(btn_taptap, [this] { Pause(btn_taptap); });
    Listen(toggle_agreement, Bind<&LoginCenterUI::KeepAgreement>(this));
    Listen(EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT, Bind<&LoginCenterUI::ChangeAccount>(this));
    ListenToPlatform();
}

void LoginCenterUI::OnHide() {
    PhoneCodeScreen::OnHide();
    engine::NativeCalls::Shared().StopListening(Object().Name());
    awaits_browser_ = false;
}

void LoginCenterUI::Open() {
    Object().SetActive(true);
    btn_taptap.SetActive(false);
    ForgetCode();
    accountDropdown.SetActive(false);
    Password().Show(false);
    toggle_agreement->SetOn(engine::Preferences::Shared().GetInt(agreement_key) == 1);
    SetLoginMode(E_LOGIN_MODE::PHONE);
    ChangeAccount();
}

void LoginCenterUI::SetLoginMode(E_LOGIN_MODE mode) {
    login_mode_ = mode;
    const bool by_phone = mode == E_LOGIN_MODE::PHONE;
    phone_go.SetActive(by_phone);
    account_go.SetActive(!by_phone);
    accountDropdown.SetActive(false);
    btn_phone->SetStyle(by_phone ? Button::Style::Chosen : Button::Style::Row);
    btn_account->SetStyle(by_phone ? Button::Style::Row : Button::Style::Chosen);
    for (const Widget<Button>& button : {btn_phone, btn_account, btn_register}) {
        button.SetActive(DEFINE::IsShowAccountLogin);
    }
}

void LoginCenterUI::ChangeAccount() {
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    btn_back.SetActive(last != nullptr);
    if (!last) {
        input_phone->SetValue("");
        input_account->SetValue("");
    } else if (last->type == static_cast<int32_t>(E_LOGIN_TYPE::ACCOUNT)) {
        input_account->SetValue(last->account);
        input_pwd->SetValue(last->pwd);
    } else if (last->type == static_cast<int32_t>(E_LOGIN_TYPE::PHONE)) {
        input_phone->SetValue("");
        input_code->SetValue("");
    }
}

void LoginCenterUI::KeepAgreement(bool agreed) {
    engine::Preferences::Shared().SetInt(agreement_key, agreed ? 1 : 0);
}

bool LoginCenterUI::HasAgreed() const {
    if (!toggle_agreement->On()) ShowErrorOf("SYSTEM_TIPS_183");
    return toggle_agreement->On();
}

// ---- signing in

void LoginCenterUI::Login() {
    Pause(btn_login);
    if (!HasAgreed()) return;
    if (login_mode_ == E_LOGIN_MODE::PHONE) {
        LoginWithPhone();
    } else {
        LoginWithAccount();
    }
}

void LoginCenterUI::LoginWithPhone() {
    if (HasPhoneAndCode()) {
        LoginHttp::LoginByPhone(Trimmed(input_phone), Trimmed(input_code), SigningIn());
    }
}

void LoginCenterUI::LoginWithAccount() {
    const std::string account = Trimmed(input_account);
    const std::string password = Trimmed(input_pwd);
    if (account.empty()) return ShowErrorOf("SYSTEM_TIPS_184");
    if (password.empty()) return ShowErrorOf("SYSTEM_TIPS_185");
    LoginHttp::LoginByAccount(account, password, SigningIn());
}

LoginHttp::LoginCallBack LoginCenterUI::SigningIn() {
    return Awaiting<RespLoginByAccount>(Bind<&LoginCenterUI::SignedIn>(this));
}

void LoginCenterUI::SignedIn(const RespLoginByAccount* reply) {
    if (LoginHttp::Failed(reply)) return;
    Close();
    Enter(*reply);
}

// ---- through the platform

void LoginCenterUI::ListenToPlatform() {
    const auto listen = [&](const char* method, void (LoginCenterUI::*answered)(const std::string&)) {
        engine::NativeCalls::Shared().Listen(
            Object().Name(), method,
            [self = engine::Ref<LoginCenterUI>(this), answered](std::string_view text) {
                if (self) (self.Get()->*answered)(std::string(text));
            });
    };
    listen("QQLoginCallBack", &LoginCenterUI::QQLoginCallBack);
    listen("WXLoginCallBack", &LoginCenterUI::WXLoginCallBack);
    listen("TapTapLoginCallBack", &LoginCenterUI::TapTapLoginCallBack);
    listen("TapTapPCLoginCallBack", &LoginCenterUI::TapTapPCLoginCallBack);
}

void LoginCenterUI::AskPlatform(const Widget<Button>& button, void (*ask)(std::string_view, std::string_view),
                                std::string_view method) {
    Pause(button);
    if (HasAgreed()) ask(Object().Name(), method);
}

// The desktop build opens a page in the browser.
void LoginCenterUI::AskWX() {
    if (WindowLoginTools::service.empty())
        return AskPlatform(btn_wechat, &SDKManager::WXLogin, "WXLoginCallBack");
    Pause(btn_wechat);
    if (HasAgreed()) WindowLoginTools::WXLogin(Bind<&LoginCenterUI::WXLogin_Windows>(this));
}

void LoginCenterUI::QQLoginCallBack(const std::string& text) {
    const size_t end = text.find('~');
    const std::string about = end == std::string::npos ? "" : text.substr(end + 1);
    const auto facts = nlohmann::json::parse(about, nullptr, false);
    const auto fact = [&](const char* name) {
        const auto found = facts.is_object() ? facts.find(name) : facts.end();
        return found != facts.end() && found->is_string() ? found->get<std::string>() : std::string();
    };
    LoginHttp::LoginByQQ(text.substr(0, end), fact("figureurl_qq"), fact("nickname"), SigningIn());
}

void LoginCenterUI::WXLoginCallBack(const std::string& code) {
    LoginHttp::LoginByWX(code, SigningIn());
}
void LoginCenterUI::TapTapLoginCallBack(const std::string& code) {
    LoginHttp::LoginByTapTap(code, SigningIn());
}
void LoginCenterUI::TapTapPCLoginCallBack(const std::string& code) {
    LoginHttp::LoginByTapTapPC(code, SigningIn());
}

void LoginCenterUI::WXLogin_Windows(const std::string& state) {
    awaits_browser_ = true;
    StopRoutine(browser_poll_);  // he has closed that page
    browser_poll_ = StartRoutine(PollBrowser(state));
}

engine::Routine LoginCenterUI::PollBrowser(std::string state) {
    for (double seconds = 0; awaits_browser_ && seconds < browser_patience; ++seconds) {
        LoginHttp::LoginByWX_Windows(state, Bind<&LoginCenterUI::BrowserAnswered>(this));
        co_await engine::Seconds(1);
    }
    if (!awaits_browser_) co_return;
    awaits_browser_ = false;
    ShowError("登录超时");
}

void LoginCenterUI::BrowserAnswered(const RespLoginByAccount* reply) {
    if (!awaits_browser_ || !reply || reply->code != 0) return;
    SignedIn(reply);
}

}  // namespace game
