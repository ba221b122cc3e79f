#include "ui/base/message_dialogs.h"

#include <utility>

#include "app/services/sound_play_manager.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(ErrorUI, title_text, desc_text, close_button);
FIELDS(LoginErrorUI, title_text, desc_text, btn_close);
FIELDS(CommonTipsUI, title_text, desc_text, close_button);
FIELDS(DeclareUI, title_text, In(scrollrect, desc_text), btn_close);
FIELDS(MainConfirmUI, txt_title, txt_content, btn_cancel, btn_confirm);

namespace {

void SetUnlessEmpty(const Widget<Text>& widget, const std::string& text) {
    if (text != "empty") widget->SetValue(text);
}

}  // namespace

// ---- messages

void MessageDialog::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>().order = 0;
    Listen(CloseButton(), Bind<&MessageDialog::Close>(this));
}

void MessageDialog::ShowMessage(const std::string& tip, const std::string& title, const Action& action) {
    Object().SetActive(true);
    action_ = action;
    SetUnlessEmpty(desc_text, tip);
    SetUnlessEmpty(title_text, title);
}

void MessageDialog::Close() {
    Object().SetActive(false);
    const Action action = std::exchange(action_, {});
    if (action) action();
}

void MessageDialog::Withdraw(const Action& action) {
    if (action_ != action) return;
    action_ = {};
    Object().SetActive(false);
}

void ErrorUI::OpenError(const std::string& tip, const std::string& title, const Action& action) {
    ShowMessage(tip, title, action);
    SoundPlayManager::Instance().PlayFunctionSound(341);
}

void ErrorUI::UpdateTip(const std::string& tip) {
    SetUnlessEmpty(desc_text, tip);
}

void DeclareUI::Open(const std::string& tip, const std::string& title, const Action& action) {
    ShowMessage(tip, title, action);
    scrollrect->SetNormalized({0, 1});
}

// ---- questions

void MainConfirmUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>().order = 0;
    Listen(btn_confirm, Bind<&MainConfirmUI::Confirm>(this));
    Listen(btn_cancel, Bind<&MainConfirmUI::Cancel>(this));
}

void MainConfirmUI::ShowConfirm(const std::string& desc, const Action& cb_confirm, const std::string& title,
                                const Action& cb_cancel) {
    Object().SetActive(true);
    txt_title->SetValue(title);
    txt_content->SetValue(desc);
    callback_confirm_ = cb_confirm;
    callback_cancel_ = cb_cancel;
}

void MainConfirmUI::Close() {
    Object().SetActive(false);
}

void MainConfirmUI::Confirm() {
    Close();
    // The answer may ask the next question.
    if (const Action action = callback_confirm_) action();
}

void MainConfirmUI::Cancel() {
    Close();
    if (const Action action = callback_cancel_) action();
}

}  // namespace game
