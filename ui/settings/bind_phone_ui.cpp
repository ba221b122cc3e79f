#include "ui/settings/bind_phone_ui.h"

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "app/text/text_rules.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "ui/base/countdown.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(BindPhoneUI, In(bind_obj, phone_input, code_input, get_code_btn, send_time_text, bind_phone_btn),
       Hidden(In(reward_obj, reward_des_text, receive_btn)), close_btn);

namespace {

// The time at which this device has last asked for a code is stored in steps of 100 ns since the year 1.
constexpr std::string_view LAST_SEND_TIME_KEY = "LastSendTime";
constexpr int64_t COUNTDOWN_DURATION = 60'000;  // ms until the next one
constexpr int64_t steps_in_ms = 10'000, year_1970 = 62'135'596'800'000;

void KeepTimeOfCode() {
    engine::Preferences& preferences = engine::Preferences::Shared();
    preferences.SetText(LAST_SEND_TIME_KEY, std::to_string((Server::Now() + year_1970) * steps_in_ms));
}

// When the next code can be asked for, in ms; 0: now. Also 0 if the clock was set back since then.
int64_t TimeOfNextCode() {
    int64_t steps = 0;
    if (!engine::ParseNumber(engine::Preferences::Shared().GetText(LAST_SEND_TIME_KEY), steps)) return 0;
    const int64_t sent = steps / steps_in_ms - year_1970;
    const int64_t passed = Server::Now() - sent;
    return passed >= 0 && passed < COUNTDOWN_DURATION ? sent + COUNTDOWN_DURATION : 0;
}

void ShowError(std::string_view key) {
    UIUtils::ShowError(TextOf(key));
}

}  // namespace

void BindPhoneUI::OnShow() {
    BasicUIScreen::OnShow();
    phone_input->SetContent(engine::InputField::Content::Digits);
    phone_input->SetLimit(TextRules::phone_digits);
    code_input->SetContent(engine::InputField::Content::Digits);
    Listen(close_btn, Bind<&BindPhoneUI::Close>(this));
    Listen(get_code_btn, Bind<&BindPhoneUI::GetCodeBtnOnClick>(this));
    Listen(bind_phone_btn, Bind<&BindPhoneUI::BindPhoneBtnOnClick>(this));
    Listen(receive_btn, Bind<&BindPhoneUI::ReceiveRewardBtnOnClick>(this));
    Listen(S2C_MESSAGE_TYPE::BIND_PHONE_INFO, Bind<&BindPhoneUI::TakeInfo>(this));
    Listen(S2C_MESSAGE_TYPE::RECEIVE_BIND_REWARDS_ERROR, &UIUtils::ShowRefusal);
    Countdown::On(send_time_text)->text = [](int64_t seconds) {
        return engine::Concat("已发送(", seconds, "s)");
    };
    Countdown::On(send_time_text)->ended = Bind<&BindPhoneUI::ResetButton>(this);
}

void BindPhoneUI::Open() {
    Object().SetActive(true);
    reward_des_text->SetValue(TextOf("SYSTEM_TIPS_540"));
    ShowCodeTime();
    // While the player waits for a code, the fields keep what he has typed.
    if (get_code_btn.Active()) {
        phone_input->SetValue("");
        code_input->SetValue("");
    }
    Server::Send(C2S_MESSAGE_TYPE::BIND_PHONE_INFO);
}

void BindPhoneUI::TakeInfo(const S2C_BindPhoneInfo& info) {
    bind_obj.SetActive(!info.has_bind);
    reward_obj.SetActive(info.has_bind);
    receive_btn->SetInteractable(!info.has_received);
    receive_btn->SetLabel(TextOf(info.has_received ? "PHONE_GIFT_TAKEN" : "PHONE_GIFT_TAKE"));
}

void BindPhoneUI::ShowCodeTime() {
    const int64_t next = TimeOfNextCode();
    if (next == 0) return ResetButton();
    get_code_btn.SetActive(false);
    Countdown::On(send_time_text)->Until(next);
}

void BindPhoneUI::ResetButton() {
    Countdown::On(send_time_text)->Stop();
    send_time_text.SetActive(false);
    get_code_btn.SetActive(true);
}

std::string BindPhoneUI::Phone() const {
    std::string phone = phone_input->Trimmed();
    const std::string_view problem = TextRules::WhyNoPhoneNumber(phone);
    if (problem.empty()) return phone;
    ShowError(problem);
    return {};
}

void BindPhoneUI::GetCodeBtnOnClick() {
    const std::string phone = Phone();
    if (phone.empty()) return;
    if (!Server::IsConnected()) return ShowError("KEY_ERROR_1");
    Server::Send(C2S_MESSAGE_TYPE::SEND_BINDING_SMS, {.phone = phone});
    KeepTimeOfCode();
    ShowCodeTime();
}

void BindPhoneUI::BindPhoneBtnOnClick() {
    const std::string phone = Phone(), code = code_input->Trimmed();
    if (phone.empty()) return;
    if (code.empty()) return ShowError("SYSTEM_TIPS_130");
    Server::Send(C2S_MESSAGE_TYPE::DO_BIND, {.phone = phone, .code = code});
    LockUntilAnswer(bind_phone_btn, {S2C_MESSAGE_TYPE::BIND_PHONE_INFO});
}

void BindPhoneUI::ReceiveRewardBtnOnClick() {
    Server::Send(C2S_MESSAGE_TYPE::RECEIVE_BIND_REWARDS);
    LockUntilAnswer(receive_btn,
                    {S2C_MESSAGE_TYPE::BIND_PHONE_INFO, S2C_MESSAGE_TYPE::RECEIVE_BIND_REWARDS_ERROR});
}

}  // namespace game
