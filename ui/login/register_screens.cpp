#include "ui/login/register_screens.h"

#include <algorithm>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "app/platform/sdk_manager.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/login/login_ui.h"

namespace game {

FIELDS(LoginRegisterUI, btn_close, input_account, input_pwd, btn_eye_open1, btn_eye_close1, input_pwd_again,
       btn_eye_open2, btn_eye_close2, toggle_agreement, btn_user_agreement, btn_privicy, btn_register,
       btn_auto_register);
FIELDS(LoginForgetPasswordUI, btn_close, input_account, input_code, btn_code, input_pwd, btn_eye_open,
       btn_eye_close, btn_login);
FIELDS(LoginOneKeyRegisterUI, btn_close, text_account, text_key, btn_enter_game);

bool LoginUtils::isNumOrAlp(std::string_view text) {
    return !text.empty() && std::all_of(text.begin(), text.end(), [](char c) {
        return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9');
    });
}

namespace {

// Remembers a new account at once, so that the player finds it again whatever happens next.
void Keep(const std::string& account, const std::string& pwd) {
    LoginDB::Instance().AddAccount(account, pwd);
    EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT.Raise();
}

}  // namespace

// ---- the player's own

void LoginRegisterUI::OnShow() {
    AccountScreen::OnShow();
    Listen(btn_close, Bind<&LoginRegisterUI::Close>(this));
    Listen(btn_register, Bind<&LoginRegisterUI::Register>(this));
    Listen(btn_auto_register, Bind<&LoginRegisterUI::AutoRegister>(this));
    // The agreement is the one of the sign-in screen, which lies behind this one and stores it.
    toggle_agreement->SetOn(loginUI->loginCenter->toggle_agreement->On());
    Listen(toggle_agreement, Callback<void(bool)>([this](bool agreed) {
               loginUI->loginCenter->toggle_agreement->SetOn(agreed);
           }));
    Listen(btn_user_agreement, Bind<&SDKManager::UserAgreementBtnOnclick>());
    Listen(btn_privicy, Bind<&SDKManager::PrivacyPolicyBtnOnClick>());
    for (const Widget<Button>& button : {btn_eye_open1, btn_eye_open2}) {
        Listen(button, [this] { ShowPassword(false); });
    }
    for (const Widget<Button>& button : {btn_eye_close1, btn_eye_close2}) {
        Listen(button, [this] { ShowPassword(true); });
    }
}

void LoginRegisterUI::Open() {
    Object().SetActive(true);
    for (const Widget<InputField>& input : {input_account, input_pwd, input_pwd_again}) input->SetValue("");
    ShowPassword(false);
}

void LoginRegisterUI::ShowPassword(bool show) {
    PasswordField{input_pwd, btn_eye_open1, btn_eye_close1}.Show(show);
    PasswordField{input_pwd_again, btn_eye_open2, btn_eye_close2}.Show(show);
}

std::string LoginRegisterUI::ProblemWith(const std::string& account, const std::string& pwd,
                                         const std::string& again) {
    if (account.empty()) return TextOf("SYSTEM_TIPS_184");
    if (pwd.empty()) return TextOf("SYSTEM_TIPS_185");
    if (again.empty()) return "请再次输入密码";
    if (pwd != again) return "两次输入的密码不相同";
    if (!LoginUtils::isNumOrAlp(account + pwd)) return "账号或密码格式不正确";
    return {};
}

void LoginRegisterUI::Register() {
    const std::string account = Trimmed(input_account);
    const std::string pwd = Trimmed(input_pwd);
    const std::string problem = ProblemWith(account, pwd, Trimmed(input_pwd_again));
    if (!problem.empty()) return ShowError(problem);
    LoginHttp::RegisterAccount(account, pwd, Awaiting<RespNone>([this, account, pwd](const RespNone* reply) {
                                   if (LoginHttp::Failed(reply)) return;
                                   Keep(account, pwd);
                                   loginUI->SignIn(account, pwd);
                               }));
}

void LoginRegisterUI::AutoRegister() {
    LoginHttp::QuickRegister(Awaiting<RespQuickRegister>([this](const RespQuickRegister* reply) {
        if (LoginHttp::Failed(reply)) return;
        Close();
        loginUI->loginOneKeyRegister->Open(reply->account, reply->pwd);
    }));
}

// ---- a new password

void LoginForgetPasswordUI::OnShow() {
    PhoneCodeScreen::OnShow();
    Listen(btn_close, Bind<&LoginForgetPasswordUI::Close>(this));
    Listen(btn_code, Bind<&LoginForgetPasswordUI::SendCode>(this));
    Listen(btn_eye_open, [this] { Password().Show(false); });
    Listen(btn_eye_close, [this] { Password().Show(true); });
    Listen(btn_login, Bind<&LoginForgetPasswordUI::Reset>(this));
}

void LoginForgetPasswordUI::Open() {
    Object().SetActive(true);
    ForgetCode();
    for (const Widget<InputField>& input : {input_account, input_code, input_pwd}) input->SetValue("");
    Password().Show(false);
}

void LoginForgetPasswordUI::Reset() {
    if (!HasPhoneAndCode()) return;
    const std::string pwd = Trimmed(input_pwd);
    if (pwd.empty()) return ShowErrorOf("SYSTEM_TIPS_185");
    if (!LoginUtils::isNumOrAlp(pwd)) return ShowError("账号或密码格式不正确");
    // The code proves that the account is the player's: he is signed in, and then sets the password.
    LoginHttp::LoginByPhone(Trimmed(input_account), Trimmed(input_code),
                            Awaiting<RespLoginByAccount>(Bind<&LoginForgetPasswordUI::SetPassword>(this)));
}

void LoginForgetPasswordUI::SetPassword(const RespLoginByAccount* reply) {
    if (LoginHttp::Failed(reply)) return;
    const std::string account = Trimmed(input_account);
    const std::string pwd = Trimmed(input_pwd);
    LoginHttp::BindAccount(account, pwd,
                           Awaiting<RespLoginByAccount>([this, account, pwd](const auto* bound) {
                               if (!LoginHttp::Failed(bound)) loginUI->SignIn(account, pwd);
                           }));
}

// ---- the user centre's

void LoginOneKeyRegisterUI::OnShow() {
    AccountScreen::OnShow();
    Listen(btn_close, Bind<&LoginOneKeyRegisterUI::Close>(this));
    Listen(btn_enter_game, Bind<&LoginOneKeyRegisterUI::EnterGame>(this));
}

void LoginOneKeyRegisterUI::Open(const std::string& account, const std::string& pwd) {
    account_ = account;
    pwd_ = pwd;
    Object().SetActive(true);
    text_account->SetValue(account);
    text_key->SetValue(pwd);
    Keep(account, pwd);
}

void LoginOneKeyRegisterUI::EnterGame() {
    Pause(btn_enter_game, 0.5f);
    loginUI->SignIn(account_, pwd_);
}

}  // namespace game
