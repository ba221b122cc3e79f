#include "ui/mail/mail_ui.h"

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/constants/mail_state.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/mail.h"
#include "ui/base/ui_utils.h"
#include "ui/mail/mail_events.h"

namespace game {

FIELDS(MailItem, mailButton, mailClose, mailOpen, addGoods, titleText, sendPeopleText, timeText,
       deleteTimeText, mailNoRead, mailRead, red_dot);
FIELDS(MailUI, close_button, mailBasicGridAdapter, del_button, get_button, Hidden(descUI),
       Hidden(has_no_message));

// ---- a letter in the list

void MailItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(mailButton, Bind<&MailItem::ClickMail>(this));
}

void MailItem::SetData(const S2C_MailVO& mail, const std::string& choose_mail_id) {
    cur_mail_id_ = mail.mail_id;
    mailButton->SetStyle(mail.mail_id == choose_mail_id ? Button::Style::Chosen : Button::Style::Row);
    titleText->SetValue(TextOf(mail.title));
    sendPeopleText->SetValue(TextOf(mail.sender));
    timeText->SetValue(GameUtils::GetMomentText(mail.send_time));
    deleteTimeText->SetValue(GameUtils::GetExpireTime(mail.expire_time));

    const bool is_new = mail.state == MailState::unread;
    const bool is_read = mail.state == MailState::read || mail.state == MailState::taken;
    mailClose.SetActive(is_new);
    mailNoRead.SetActive(is_new);
    mailOpen.SetActive(is_read);
    mailRead.SetActive(is_read);
    addGoods.SetActive(!mail.item_rewards.empty());
    red_dot.SetActive(MailBox::IsMarked(mail));
}

void MailItem::ClickMail() {
    EVENT_DEFINE::OPEN_READ_MAIL.Raise(cur_mail_id_);
}

// ---- the mailbox

void MailUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(get_button, Bind<&MailUI::ClickGetAllAward>(this));
    Listen(del_button, Bind<&MailUI::ClickDelMail>(this));
    Listen(descUI->okButton, Bind<&MailUI::CloseReadMail>(this));
    Listen(EVENT_DEFINE::OPEN_READ_MAIL, Bind<&MailUI::OpenReadMail>(this));
    Listen(EVENT_DEFINE::GET_LIST_MAIL, Bind<&MailUI::GetListMail>(this));
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&MailUI::AskForMails>(this));
    // All that the server says of a new letter.
    Listen(S2C_MESSAGE_TYPE::RED_DOT_PUSH, [this](const S2C_GetRedDotInfo& told) {
        const S2C_RedDotSpecific* dot = told.operate_reddot_map.Find(static_cast<int32_t>(RedDotType::MAIL));
        if (dot && dot->has_red == 1) AskForMails();
    });
    // The store hears these messages first, so its data is new when these functions are called.
    using namespace S2C_MESSAGE_TYPE;
    Listen(MAIL_GET_ALL, Bind<&MailUI::GetAllMail>(this));
    Listen(MAIL_STATE_UPDATE, Bind<&MailUI::RefreshCurMail>(this));
    Listen(MAIL_ONE_KEY_DELETE, Bind<&MailUI::CloseReadMail>(this));
    for (const auto refusal :
         {MAIL_STATE_UPDATE_ERROR, MAIL_ONE_KEY_RECEIVE_ERROR, MAIL_ONE_KEY_DELETE_ERROR})
        Listen(refusal, Bind<&MailBox::EndTaking>(&MailBox::Instance()));
    Listen(RESOURCES_CHANGE, Bind<&MailBox::EndTaking>(&MailBox::Instance()));
}

void MailUI::Open() {
    current_mail_id_.clear();
    mailBasicGridAdapter->SetNormalizedPosition(1);
    descUI.SetActive(false);
    Object().SetActive(true);
    Server::Send(C2S_MESSAGE_TYPE::MAIL_GET_ALL);
}

void MailUI::AskForMails() {
    Server::Send(C2S_MESSAGE_TYPE::MAIL_GET_ALL);
}

// ---- what the server answers

void MailUI::GetAllMail() {
    const std::vector<S2C_MailVO>& mails = MailBox::Instance().Mails();
    if (!descUI.Active() && !mails.empty()) OpenReadMail(mails.front().mail_id);
}

void MailUI::RefreshCurMail(const S2C_MailVO& mail) {
    EVENT_DEFINE::REFRESH_REWARD_MAIL.Raise(mail.mail_id);
    if (mail.state == MailState::taken && !mail.is_show) UIUtils::ShowTip("SYSTEM_TIPS_182");
}

// ---- what the player does

void MailUI::OpenReadMail(const std::string& mail_id) {
    const S2C_MailVO* mail = MailBox::Instance().TryGetMailData(mail_id);
    if (!mail) return;
    current_mail_id_ = mail_id;
    GetListMail();
    if (mail->state == MailState::unread) {
        Server::Send(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, {.mail_id = mail_id, .state = MailState::read});
    }
}

void MailUI::CloseReadMail() {
    current_mail_id_.clear();
    GetListMail();
}

void MailUI::ClickGetAllAward() {
    MailBox::Instance().TakeAll();
    LockUntilAnswer(get_button, {S2C_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE});
}

void MailUI::ClickDelMail() {
    Server::Send(C2S_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE);
    LockUntilAnswer(del_button, {S2C_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE});
}

// ---- what is seen

void MailUI::GetListMail() {
    const MailBox& box = MailBox::Instance();
    const bool has_mails = !box.Mails().empty();
    has_no_message.SetActive(!has_mails);
    del_button.SetActive(has_mails);
    get_button.SetActive(has_mails);
    const S2C_MailVO* mail = box.TryGetMailData(current_mail_id_);
    descUI.SetActive(mail != nullptr);
    if (mail) descUI->SetData(*mail);
    FillLater(mailBasicGridAdapter, Bind<&MailUI::FillList>(this));
}

void MailUI::FillList() {
    mailBasicGridAdapter->SetData(MailBox::Instance().Mails(), current_mail_id_);
}

}  // namespace game
