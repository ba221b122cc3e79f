#pragma once

#include <string>

#include "ui/base/message_dialogs.h"
#include "ui/players/player_icon_item.h"

namespace game {

struct S2C_BindPhoneInfo;

using SetLineStatePopUI = MainConfirmUI;

// The player's account, beside all pages of the settings: 272 points wide and 490 high. The button that signs
// him out belongs to the window, in its lower part.
class AccountSection : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the window for gift codes with this code filled in.
    static void OpenGiftCode(const std::string& code);

    Widget<PlayerIconItem> player_icon;
    Widget<Text> name_text, id_text, phone_text;
    Widget<Button> online_button, offline_button;   // how others see him
    Widget<Button> vipshow_button, viphide_button;  // and his noble rank
    Widget<Button> btn_cdk, btn_bind_phone, btn_security_token, bugfeedback_button;

  private:
    void ShowState();
    void ShowPhone(const S2C_BindPhoneInfo& info);
    void OnClickOnLine();
    void OnClickOffLine();
    void OnClickVipShow() { ChooseVipState(false); }
    void OnClickVipHide() { ChooseVipState(true); }
    void ChooseVipState(bool is_hidden);
};

// The lower part of the page about privacy: 466 points wide and 392 high.
class PrivacySection : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Highlights the button, as a letter has sent the player here for it.
    void PlayCustomerServiceAni() { btn_customer_service->SetStyle(Button::Style::Main); }

    Widget<Button> btn_user_agreement, btn_privacy_policy, btn_child_privacy_policy;
    Widget<Button> btn_customer_service;
    Widget<Button> btn_logout;  // deletes the account
};

}  // namespace game
