#include "ui/settings/security_popups.h"

#include <cmath>

#include "app/accounts/login_db.h"
#include "app/platform/sdk_manager.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "net/messages/account.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(SecurityTokenUI, code_text, progress_bar_image, copyButton, close_button, count_down_limit);
FIELDS(LogoutUI, contentText, cancelBtn, confirmBtn);

namespace {

float StepSeconds() {
    return static_cast<float>(engine::Runtime::Current().Clock().delta);
}

}  // namespace

// ---- the code

void SecurityTokenUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SecurityTokenUI::Close>(this));
    Listen(copyButton, Bind<&SecurityTokenUI::CopyCode>(this));
    Listen(S2C_MESSAGE_TYPE::GET_GEN_CODE, Bind<&SecurityTokenUI::GetGenCode>(this));
    Listen(S2C_MESSAGE_TYPE::GET_GEN_CODE_ERROR, Bind<&SecurityTokenUI::GetGenCodeError>(this));
}

void SecurityTokenUI::Open() {
    Object().SetActive(true);
    Ask();
}

void SecurityTokenUI::Ask() {
    constexpr float patience = 5;  // seconds, before it asks again
    gen_code_.clear();
    code_text->SetValue("······");
    progress_bar_image->SetValue(0);
    copyButton->SetInteractable(false);
    left_time_ = patience;
    Server::Send(C2S_MESSAGE_TYPE::GET_GEN_CODE);
}

void SecurityTokenUI::GetGenCode(const S2C_GetGenCode& code) {
    const float left = static_cast<float>(code.expire_time - Server::Now()) / 1000;
    if (left <= 0) return;  // the code has expired before it arrived
    gen_code_ = code.gen_code;
    left_time_ = left;
    code_text->SetValue(gen_code_);
    copyButton->SetInteractable(true);
}

void SecurityTokenUI::GetGenCodeError(const S2C_Lobby_Error& error) {
    if (gen_code_.empty()) left_time_ = 0;
    UIUtils::ShowRefusal(error);
}

void SecurityTokenUI::OnStep() {
    if (left_time_ <= 0) return;
    // The code ends with the server's time, however long a frame takes.
    left_time_ -= static_cast<float>(engine::Runtime::Current().Clock().real_delta);
    if (!gen_code_.empty()) progress_bar_image->SetValue(left_time_ / count_down_limit);
    if (left_time_ <= 0) Ask();
}

void SecurityTokenUI::CopyCode() {
    if (gen_code_.empty()) return;
    SDKManager::Share(gen_code_);
    UIUtils::ShowTip("SYSTEM_TIPS_659");
}

// ---- the end of an account

void LogoutUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(cancelBtn, Bind<&LogoutUI::Close>(this));
    Listen(confirmBtn, Bind<&LogoutUI::ConfirmOnClick>(this));
}

void LogoutUI::Open() {
    constexpr auto seconds_to_think = static_cast<SYSTEMCONFIG_ID>(10124);
    Object().SetActive(true);
    contentText->SetValue(TextOf("SYSTEM_TIPS_880"));
    timer_ = static_cast<float>(SettingOr(seconds_to_think, 10));
    ShowTimer();
}

void LogoutUI::OnStep() {
    if (timer_ <= 0) return;
    timer_ -= StepSeconds();
    ShowTimer();
}

void LogoutUI::ShowTimer() {
    confirmBtn->SetInteractable(timer_ <= 0);
    confirmBtn->SetLabel(timer_ <= 0 ? "确定" : engine::Concat("确定(", std::lrint(timer_), "s)"));
}

void LogoutUI::ConfirmOnClick() {
    SendMsg();
    Close();
}

void LogoutUI::SendMsg() {
    // The veil keeps the player from signing in with another account before the answer is there.
    UIUtils::ShowLoading(0, false);
    const LoginDBUserData* own = LoginDB::Instance().GetLastAccount();
    LoginHttp::DelAccount([id = own ? own->id : 0](const RespLoginByAccount* reply) {
        constexpr int32_t no_answer = 99;
        UIUtils::HideLoading();
        const int32_t code = reply ? reply->code : no_answer;
        if (code != 0) return UIUtils::ShowError(LoginHttp::ErrorText(code));
        // Else the next start would sign in with it.
        LoginDB::Instance().DeleteAccount(id);
        engine::Runtime::Current().Quit();
    });
}

}  // namespace game
