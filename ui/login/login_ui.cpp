#include "ui/login/login_ui.h"

#include <iterator>
#include <utility>

#include "app/accounts/login_db.h"
#include "app/platform/sdk_manager.h"
#include "engine/templates/fields.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(LoginUI, loginCenter, loginReturn, loginSelectAccount, loginRegister, loginOneKeyRegister, loginForget,
       uiLoading);

void LoginUI::Open() {
    loginCenter->Init(*this);
    loginRegister->Init(*this);
    loginReturn->Init(*this);
    loginOneKeyRegister->Init(*this);
    loginSelectAccount->Init(*this);
    loginForget->Init(*this);
    ShowWaiting(false);
    checks_token_ = false;
    Object().SetActive(true);
    if (!first_enter_) return;

    first_enter_ = false;
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    if (!last) return loginCenter->Open();
    LoginHttp::TOKEN = last->token;
    ShowWaiting(true);
    checks_token_ = true;
    LoginHttp::GetTokenInfo(last->token, Bind<&LoginUI::WelcomeBack>(this));
}

void LoginUI::WelcomeBack(const RespLoginByAccount* reply) {
    // The player may have opened another screen meanwhile.
    if (!std::exchange(checks_token_, false)) return;
    ShowWaiting(false);
    if (reply && reply->code == 0) {
        loginReturn->Open();
    } else {
        loginCenter->Open();
    }
}

void LoginUI::OpenLoginCenter() {
    Object().SetActive(true);
    loginCenter->Open();
}

void LoginUI::Close() {
    Object().SetActive(false);
}

void LoginUI::SetAccountIcon(const Widget<Picture>& image, int32_t type) {
    // Icons by E_LOGIN_TYPE; all stores share one.
    static constexpr const char* icons[] = {"smartphone", "conversation", "conversation", "person"};
    constexpr auto stores_end = static_cast<int32_t>(E_LOGIN_TYPE::SAMSUNG) + 1;
    if (type < 0 || type >= stores_end) return;
    const auto kinds = static_cast<int32_t>(std::size(icons));
    image->SetSprite({.name = type < kinds ? icons[type] : "shop"});
}

void LoginUI::ShowWaiting(bool waiting) {
    constexpr float until_spinner = 0.3f;  // most answers come sooner
    if (waiting) {
        uiLoading->Open(until_spinner, true);
    } else {
        uiLoading->Close();
    }
}

void LoginUI::SignIn(const std::string& account, const std::string& pwd) {
    ShowWaiting(true);
    LoginHttp::LoginByAccount(account, pwd, Bind<&LoginUI::SignedIn>(this));
}

void LoginUI::SignedIn(const RespLoginByAccount* reply) {
    ShowWaiting(false);
    if (LoginHttp::Failed(reply)) return;
    loginRegister->Close();
    loginOneKeyRegister->Close();
    loginForget->Close();
    loginCenter->Close();
    AccountScreen::Enter(*reply);
}

void LoginUI::EnterWith(const LoginDBUserData& account) {
    ShowWaiting(true);
    LoginHttp::GetTokenInfo(account.token, [self = engine::Ref<LoginUI>(this),
                                            type = account.type](const RespLoginByAccount* reply) {
        if (self) self->ShowWaiting(false);
        if (LoginHttp::Failed(reply)) {
            // If signing in again wouldn't help, the player can choose another account.
            if (self && !self->loginCenter->Visible()) self->loginSelectAccount->Open();
            return;
        }
        SDKManager::SetLoginSuccessBusiness(LoginHttp::GetLoginTypeByType(type));
        AccountScreen::Enter(*reply);
    });
}

}  // namespace game
