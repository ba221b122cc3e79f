#include "ui/login/account_screen.h"

#include "base/string_data.h"
#include "config/constants/event_define.h"
#include "ui/login/login_ui.h"

namespace game {

using tolvi::GameEventManager;

void AccountScreen::Init(LoginUI& login_ui) {
    loginUI = engine::Ref<LoginUI>(&login_ui);
    Close();
}

void AccountScreen::Close() {
    Object().SetActive(false);
}

void AccountScreen::Enter(const RespLoginByAccount& reply) {
    if (reply.need_verify) {
        GameEventManager::Instance().DispatchEvent(EVENT_DEFINE::AUTHENTICATION, true);
    } else {
        GameEventManager::Instance().DispatchEvent(EVENT_DEFINE::GAME_LOGIN_AUTH, reply.authorization);
    }
}

void AccountScreen::ShowError(const std::string& text) {
    GameEventManager::Instance().DispatchEvent(EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR, text, false,
                                               Callback<void()>());
}

void AccountScreen::ShowErrorOf(std::string_view key) {
    ShowError(tolvi::StringData::Instance().GetString(key));
}

void AccountScreen::Pause(const Widget<Button>& button, float seconds) {
    button->SetInteractable(false);
    CallLater(seconds, [button] { button->SetInteractable(true); });
}

void AccountScreen::ShowWaiting(bool waiting) const {
    if (loginUI) loginUI->ShowWaiting(waiting);
}

void AccountScreen::PasswordField::Show(bool readable) const {
    input->SetContent(readable ? InputField::Content::Any : InputField::Content::Password);
    btn_hide.SetActive(readable);
    btn_show.SetActive(!readable);
}

std::string AccountScreen::Trimmed(const Widget<InputField>& input) {
    constexpr const char* blanks = " \t\r\n";
    const std::string& text = input->Value();
    const size_t first = text.find_first_not_of(blanks);
    return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(blanks) + 1 - first);
}

}  // namespace game
