#pragma once

#include <string>

#include "engine/ui/scroll_view.h"
#include "net/messages/mail_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/rewards/reward_icons.h"

namespace game {

using MailAwardUI = RewardIcons;

// An open letter, which may have a code to copy, a button for the customer service, or things to take.
class MailDescUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_MailVO& mail);

    Widget<Text> titleText, sendPeopleText, timeText;
    Widget<engine::ScrollView> letter;
    Widget<Text> messageText;
    Widget<SceneObject> cdkeyObj;
    Widget<Text> cdkeyMessageText, cdkeyText;
    Widget<MailAwardUI> addGoods;
    Widget<Button> copyButton, wechatUrlButton, getAwardButton;
    Widget<Button> okButton;  // of the mailbox, which closes it

  private:
    void ShowContent(const S2C_MailVO& mail);
    void ClickGetAwardButton();
    void CopyCDKey();
    void JumpWechatUrl();

    std::string mail_id_;
};

}  // namespace game
