#include "ui/login/account_screen.h"

#include <cmath>

#include "app/accounts/login_events.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "ui/login/login_ui.h"

namespace game {

void AccountScreen::Init(LoginUI& login_ui) {
    loginUI = engine::Ref<LoginUI>(&login_ui);
    Close();
}

void AccountScreen::Close() {
    Object().SetActive(false);
}

void AccountScreen::Enter(const RespLoginByAccount& reply) {
    if (reply.need_verify) {
        EVENT_DEFINE::AUTHENTICATION.Raise(true);
    } else {
        EVENT_DEFINE::GAME_LOGIN_AUTH.Raise(reply.authorization);
    }
}

void AccountScreen::ShowError(const std::string& text) {
    EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR.Raise(text, false, Callback<void()>());
}

void AccountScreen::ShowErrorOf(std::string_view key) {
    ShowError(TextOf(key));
}

void AccountScreen::Pause(const Widget<Button>& button, float seconds) {
    button->SetInteractable(false);
    CallLater(seconds, [button] { button->SetInteractable(true); });
}

void AccountScreen::ShowWaiting(bool waiting) const {
    if (loginUI) loginUI->ShowWaiting(waiting);
}

void AccountScreen::PasswordField::Show(bool readable) const {
    input->SetContent(InputField::Content::Password);
    input->SetReadable(readable);
    btn_hide.SetActive(readable);
    btn_show.SetActive(!readable);
}

// ---- codes

void PhoneCodeScreen::OnShow() {
    AccountScreen::OnShow();
    Codes().phone->SetContent(InputField::Content::Digits);
    Codes().phone->SetLimit(GameUtils::phone_digits);
    Codes().code->SetContent(InputField::Content::Digits);
}

void PhoneCodeScreen::OnStep() {
    if (code_timer_ <= 0) return;
    code_timer_ -= static_cast<float>(engine::Runtime::Current().Clock().delta);
    ShowCodeTimer();
}

void PhoneCodeScreen::ForgetCode() {
    ++code_request_;
    code_timer_ = 0;
    ShowCodeTimer();
}

bool PhoneCodeScreen::HasPhone() const {
    const std::string_view problem = GameUtils::WhyNoPhoneNumber(Trimmed(Codes().phone));
    if (!problem.empty()) ShowErrorOf(problem);
    return problem.empty();
}

bool PhoneCodeScreen::HasPhoneAndCode() const {
    if (!HasPhone()) return false;
    const bool has_code = !Trimmed(Codes().code).empty();
    if (!has_code) ShowErrorOf("SYSTEM_TIPS_130");
    return has_code;
}

void PhoneCodeScreen::SendCode() {
    if (!HasPhone()) return;
    // Only this button waits for the answer: the player can go on with the other fields.
    Codes().btn_send->SetInteractable(false);
    Codes().code->Focus();
    LoginHttp::SendSmsLogin(Trimmed(Codes().phone), [self = engine::Ref<PhoneCodeScreen>(this),
                                                     request = ++code_request_](const RespNone* reply) {
        if (self && request == self->code_request_) self->CodeSent(reply);
    });
}

void PhoneCodeScreen::CodeSent(const RespNone* reply) {
    code_timer_ = reply && reply->code == 0 ? 60 : 0;
    ShowCodeTimer();
    if (Visible()) LoginHttp::Failed(reply);  // who has signed in meanwhile needs no code
}

void PhoneCodeScreen::ShowCodeTimer() {
    const Widget<Button>& button = Codes().btn_send;
    button->SetInteractable(code_timer_ <= 0);
    button->SetLabel(code_timer_ <= 0 ? "获取验证码" : engine::Concat(std::lrint(code_timer_), "秒"));
}

}  // namespace game
