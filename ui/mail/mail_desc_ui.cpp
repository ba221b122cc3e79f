#include "ui/mail/mail_desc_ui.h"

#include "app/feature.h"
#include "app/platform/sdk_manager.h"
#include "app/stores/belongings/mail_box.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "base/storage/json_manager.h"
#include "base/string_data.h"
#include "config/constants/mail_state.h"
#include "net/messages/mail.h"
#include "ui/base/ui_utils.h"
#include "ui/mail/mail_events.h"

namespace game {

FIELDS(MailDescUI, titleText, sendPeopleText, timeText,
       In(letter, messageText, In(cdkeyObj, cdkeyMessageText, cdkeyText, copyButton), addGoods),
       wechatUrlButton, okButton, getAwardButton);

namespace {

// The JSON in a letter's attachment; nothing for a plain letter, or when it's broken.
std::optional<MailExVO> ExtrasOf(const S2C_MailVO& mail) {
    if (!mail.attachment.starts_with('{')) return {};
    return tolvi::JsonManager::ReadVO<MailExVO>("the attachment of a letter", mail.attachment);
}

}  // namespace

void MailDescUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(getAwardButton, Bind<&MailDescUI::ClickGetAwardButton>(this));
    Listen(copyButton, Bind<&MailDescUI::CopyCDKey>(this));
    Listen(wechatUrlButton, Bind<&MailDescUI::JumpWechatUrl>(this));
}

void MailDescUI::SetData(const S2C_MailVO& mail) {
    if (std::exchange(mail_id_, mail.mail_id) != mail.mail_id) letter->SetOffset({});
    titleText->SetValue(TextOf(mail.title));
    sendPeopleText->SetValue(TextOf(mail.sender));
    timeText->SetValue(GameUtils::GetMomentText(mail.send_time));
    ShowContent(mail);

    const bool has_attachments = MailBox::HasAttachments(mail);
    addGoods.SetActive(has_attachments);
    if (has_attachments) addGoods->SetListed(mail);
    getAwardButton.SetActive(has_attachments && !mail.is_show);
    getAwardButton->SetInteractable(mail.state != MailState::taken);
}

void MailDescUI::ShowContent(const S2C_MailVO& mail) {
    const std::optional<MailExVO> extras = ExtrasOf(mail);
    const bool has_code = extras && !extras->cdk.empty();
    messageText.SetActive(!has_code);
    cdkeyObj.SetActive(has_code);
    const bool has_way = extras && !has_code && !extras->wechat_url.empty();
    wechatUrlButton.SetActive(has_way && HasState("GAME_STATE_MAIN_SETTING"));
    if (has_code) {
        cdkeyMessageText->SetValue(TextOf(mail.content));
        cdkeyText->SetValue(extras->cdk);
    } else if (extras) {
        messageText->SetValue(TextOf(mail.content));
    } else {
        messageText->SetValue(tolvi::StringData::Instance().GetString(mail.content, mail.attachment_list));
    }
}

void MailDescUI::ClickGetAwardButton() {
    MailBox::Instance().Take(mail_id_);
    LockUntilAnswer(getAwardButton, {S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE});
}

void MailDescUI::CopyCDKey() {
    SDKManager::Share(cdkeyText->Value());
    UIUtils::ShowTip("SYSTEM_TIPS_659");
}

void MailDescUI::JumpWechatUrl() {
    EVENT_DEFINE::MAIL_JUMP_SETTING.Raise();
}

}  // namespace game
