#include "ui/settings/gift_code_popups.h"

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/recharge.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SetCdkPopUI, input_cdk, btn_ok, btn_close);
FIELDS(SetCdkToAdvancePopUI, btn_ok, btn_close);

namespace {

void ShowErrorTips(std::string_view key) {
    UIUtils::ShowError(TextOf(key));
}

}  // namespace

void SetCdkPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SetCdkPopUI::CloseClick>(this));
    Listen(btn_ok, Bind<&SetCdkPopUI::OkClick>(this));
    Listen(S2C_MESSAGE_TYPE::CDK_EXCHANGE_ERROR, Bind<&SetCdkPopUI::OpenErrorUI>(this));
}

void SetCdkPopUI::Open(const std::string& cdk_str) {
    Object().SetActive(true);
    input_cdk->SetValue(cdk_str);
    input_cdk->Focus();
}

void SetCdkPopUI::OkClick() {
    if (input_cdk->Trimmed().empty()) return ShowErrorTips("KEY_ERROR_2074");
    Server::Send(C2S_MESSAGE_TYPE::CDK_EXCHANGE, {.cdk_code = input_cdk->Value()});
    // The gift opens a window of its own, so there's nothing to do after the answer.
    LockUntilAnswer(btn_ok, {S2C_MESSAGE_TYPE::RESOURCES_CHANGE, S2C_MESSAGE_TYPE::PUSH_ACTIVITY_ACTIVE,
                             S2C_MESSAGE_TYPE::CDK_EXCHANGE_ERROR});
}

void SetCdkPopUI::OpenErrorUI(const S2C_Lobby_Error& error) {
    ShowErrorTips(engine::Concat("KEY_ERROR_", error.error_code));
}

void SetCdkToAdvancePopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SetCdkToAdvancePopUI::CloseClick>(this));
    Listen(btn_ok, Bind<&SetCdkToAdvancePopUI::OkClick>(this));
    btn_ok.SetActive(EVENT_DEFINE::YVK_ADVANCE_LOGIN_SIGN.IsHeard());
}

void SetCdkToAdvancePopUI::OkClick() {
    EVENT_DEFINE::YVK_ADVANCE_LOGIN_SIGN.Raise();
    CloseClick();
}

}  // namespace game
