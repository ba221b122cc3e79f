#include "ui/settings/account_section.h"

#include <string>

#include "app/platform/sdk_manager.h"
#include "app/services/sound_play_manager.h"
#include "app/states/state_events.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/sound_define.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "net/messages/account.h"
#include "net/messages/profile.h"
#include "net/messages/recharge.h"
#include "ui/base/player_name.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/security_popups.h"

namespace game {

FIELDS(AccountSection, player_icon, name_text, id_text, phone_text, online_button, offline_button,
       vipshow_button, viphide_button, btn_cdk, btn_bind_phone, btn_security_token, bugfeedback_button);
FIELDS(PrivacySection, btn_user_agreement, btn_privacy_policy, btn_child_privacy_policy, btn_customer_service,
       btn_logout);

namespace {

template <class Screen>
void OpenPopUp() {
    HallScreens::Open<Screen>([](Screen& screen) { screen.Open(); });
}

void PlayClick() {
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_xuanxiangyinxiao);
}

// A gift code has begun this activity, so the window for codes closes if it's still open.
void OpenAdvanceUI(const S2C_ActivityActive& activity) {
    if (activity.activity_id < 1) return;
    HallScreens::Close<SetCdkPopUI>();
    OpenPopUp<SetCdkToAdvancePopUI>();
}

void ChooseOnline() {
    Server::Send(C2S_MESSAGE_TYPE::INVISIBLE_SETTING, {.invisible = false});
}
void ChooseOffline() {
    Server::Send(C2S_MESSAGE_TYPE::INVISIBLE_SETTING, {.invisible = true});
}

void Mark(const Widget<Button>& chosen, const Widget<Button>& other) {
    chosen->SetStyle(Button::Style::Chosen);
    other->SetStyle(Button::Style::Row);
}

}  // namespace

void AccountSection::OnShow() {
    BasicUIScreen::OnShow();
    Listen(online_button, Bind<&AccountSection::OnClickOnLine>(this));
    Listen(offline_button, Bind<&AccountSection::OnClickOffLine>(this));
    Listen(vipshow_button, Bind<&AccountSection::OnClickVipShow>(this));
    Listen(viphide_button, Bind<&AccountSection::OnClickVipHide>(this));
    Listen(btn_cdk, [] { OpenGiftCode(""); });
    Listen(btn_bind_phone, &OpenPopUp<BindPhoneUI>);
    Listen(btn_security_token, &OpenPopUp<SecurityTokenUI>);
    Listen(bugfeedback_button,
           [] { HallScreens::Open<BugFeedBackUI>([](BugFeedBackUI& screen) { screen.Open(""); }); });
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&AccountSection::ShowState>(this));
    Listen(S2C_MESSAGE_TYPE::BIND_PHONE_INFO, Bind<&AccountSection::ShowPhone>(this));
    Listen(S2C_MESSAGE_TYPE::PUSH_ACTIVITY_ACTIVE, &OpenAdvanceUI);
    Listen(S2C_MESSAGE_TYPE::INVISIBLE_SETTING_ERROR, &UIUtils::ShowRefusal);
    Listen(S2C_MESSAGE_TYPE::PEERAGE_HIDE_SETTING_ERROR, &UIUtils::ShowRefusal);
    phone_text->SetValue("");
    ShowState();
    const auto ask = [] { Server::Send(C2S_MESSAGE_TYPE::BIND_PHONE_INFO); };
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Callback<void()>(ask));  // the answer may have been lost
    ask();
}

void AccountSection::OpenGiftCode(const std::string& code) {
    HallScreens::Open<SetCdkPopUI>([code](SetCdkPopUI& screen) { screen.Open(code); });
}

// The buttons show what the server has stored, not what was pressed.
void AccountSection::ShowState() {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    player_icon->SetData(OwnCard());
    ShowPlayerName(name_text, player.name);
    id_text->SetValue(TextOf("ACCOUNT_ID", {std::to_string(player.session_id)}));
    player.invisible ? Mark(offline_button, online_button) : Mark(online_button, offline_button);
    player.peerage_hide ? Mark(viphide_button, vipshow_button) : Mark(vipshow_button, viphide_button);
}

void AccountSection::ShowPhone(const S2C_BindPhoneInfo& info) {
    phone_text->SetValue(TextOf(info.has_bind ? "ACCOUNT_HAS_PHONE" : "ACCOUNT_HAS_NO_PHONE"));
    phone_text->SetColor(info.has_bind ? engine::look::good : engine::look::note);
}

void AccountSection::OnClickOnLine() {
    if (!Store<UserCurrentDBVO>().invisible) return;
    ChooseOnline();
    PlayClick();
}

void AccountSection::OnClickOffLine() {
    if (Store<UserCurrentDBVO>().invisible) return;
    PlayClick();
    if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance())
        hall->confirmUI->ShowConfirm(TextOf("ACCOUNT_HIDE_QUESTION"), &ChooseOffline,
                                     TextOf("SYSTEM_TIPS_1"));
}

void AccountSection::ChooseVipState(bool is_hidden) {
    if (Store<UserCurrentDBVO>().peerage_hide == is_hidden) return;
    Server::Send(C2S_MESSAGE_TYPE::PEERAGE_HIDE_SETTING, {.bool_value = is_hidden});
    PlayClick();
}

// ---- privacy

void PrivacySection::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_user_agreement, &SDKManager::UserAgreementBtnOnclick);
    Listen(btn_privacy_policy, &SDKManager::PrivacyPolicyBtnOnClick);
    Listen(btn_child_privacy_policy, &SDKManager::ChildPrivacyPolicyBtnOnClick);
    Listen(btn_customer_service, &SDKManager::JumpToCustomerService);
    Listen(btn_logout, &OpenPopUp<LogoutUI>);
    btn_customer_service->SetStyle(Button::Style::Plain);
    btn_customer_service.SetActive(Store<HeldRecords>().dedictedUserInfo.jump_type != 0);
}

}  // namespace game
