#include "ui/login/account_entries.h"

#include <cmath>

#include "app/accounts/login_db.h"
#include "app/accounts/login_events.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/login/login_ui.h"

namespace game {

FIELDS(LoginReturnGameUI, btn_close, img_account, text_account, btn_enter_game, text_timer,
       btn_switch_account);
FIELDS(LoginSelectAccountUI, btn_close, btn_dropdown, img_account, input_account, btn_login, btn_other_login,
       accountDropdown);

// ---- welcome back

void LoginReturnGameUI::OnShow() {
    AccountScreen::OnShow();
    Listen(btn_enter_game, Bind<&LoginReturnGameUI::EnterGame>(this));
    Listen(btn_close, [this] {
        Close();
        loginUI->loginCenter->Open();
    });
    Listen(btn_switch_account, [this] {
        Close();
        loginUI->loginSelectAccount->Open();
    });
}

void LoginReturnGameUI::Open() {
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    if (!last) return loginUI->loginCenter->Open();
    timer_ = 5;
    ShowTimer();
    SetAccountInfo(*last);
    Object().SetActive(true);
}

void LoginReturnGameUI::SetAccountInfo(const LoginDBUserData& account) {
    lastUserData_ = account;
    text_account->SetValue(account.account);
    LoginUI::SetAccountIcon(img_account, account.type);
}

void LoginReturnGameUI::OnStep() {
    if (timer_ <= 0) return;
    timer_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    ShowTimer();
    if (timer_ <= 0) EnterGame();
}

void LoginReturnGameUI::ShowTimer() {
    text_timer->SetValue(timer_ > 0 ? engine::Concat("(", std::lrint(timer_), "s)") : "");
}

void LoginReturnGameUI::EnterGame() {
    Close();
    loginUI->EnterWith(lastUserData_);
}

// ---- a choice of accounts

void LoginSelectAccountUI::OnShow() {
    AccountScreen::OnShow();
    Listen(btn_dropdown, [this] { accountDropdown->Flip(); });
    Listen(btn_login, Bind<&LoginSelectAccountUI::Login>(this));
    Listen(btn_other_login, [this] {
        Close();
        loginUI->loginCenter->Open();
    });
    Listen(EVENT_DEFINE::GAME_LOGIN_CHANGE_ACCOUNT, Bind<&LoginSelectAccountUI::ChangeAccount>(this));
}

void LoginSelectAccountUI::Open() {
    Object().SetActive(true);
    btn_close.SetActive(false);
    accountDropdown.SetActive(false);
    ChangeAccount();
}

void LoginSelectAccountUI::ChangeAccount() {
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    input_account->SetValue(last ? last->account : "");
    img_account.SetActive(last != nullptr);
    if (last) LoginUI::SetAccountIcon(img_account, last->type);
}

void LoginSelectAccountUI::Login() {
    Close();
    const LoginDBUserData* last = LoginDB::Instance().GetLastAccount();
    if (!last) return loginUI->loginCenter->Open();
    loginUI->EnterWith(*last);
}

}  // namespace game
