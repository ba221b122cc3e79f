#include "ui/start/authentication_ui.h"

#include <algorithm>
#include <cctype>

#include "app/accounts/login_events.h"
#include "app/platform/sdk_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(AuthenticationUI, txt_name, txt_identity_card, btn_submit, btn_other_account);

namespace {

std::string WithoutBlanks(std::string text) {
    std::erase_if(text, [](unsigned char c) { return std::isspace(c); });
    return text;
}

}  // namespace

void AuthenticationUI::OnShow() {
    BasicUIScreen::OnShow();
    can_click_ = true;
    txt_name->SetValue("");
    txt_identity_card->SetValue("");
    Listen(btn_submit, Bind<&AuthenticationUI::Submit>(this));
}

void AuthenticationUI::OnHide() {
    BasicUIScreen::OnHide();
    can_click_ = true;
}

void AuthenticationUI::OnStep() {
    btn_submit->SetInteractable(can_click_ && !txt_name->Value().empty() &&
                                !txt_identity_card->Value().empty());
    btn_other_account->SetInteractable(can_click_);  // the answer is about this one
}

void AuthenticationUI::Open() {
    Object().SetActive(true);
}

void AuthenticationUI::Close() {
    Object().SetActive(false);
}

void AuthenticationUI::Submit() {
    if (!can_click_) return;
    const std::string number = WithoutBlanks(txt_identity_card->Value());
    if (!GameUtils::IsIDNumber(number)) {
        EVENT_DEFINE::GAME_LOGIN_SHOW_ERROR.Raise(TextOf("KEY_ERROR_9508"), false, Callback<void()>());
        return;
    }
    can_click_ = false;
    LoginHttp::IdcardVerify(number, WithoutBlanks(txt_name->Value()),
                            Bind<&AuthenticationUI::Verified>(this));
}

void AuthenticationUI::Verified(const RespLoginByAccount* reply) {
    can_click_ = true;
    if (LoginHttp::Failed(reply, LoginHttp::Then::Stay)) return;
    Close();
    EVENT_DEFINE::GAME_LOGIN_AUTH.Raise(reply->authorization);
    SDKManager::OnEventObject("eventID_4", R"({"verify_success":"1"})");
}

}  // namespace game
