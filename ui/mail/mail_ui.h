#pragma once

#include <string>
#include <vector>

#include "net/messages/mail_records.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/mail/mail_desc_ui.h"

namespace game {

// A letter in the list.
class MailItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_MailVO& mail, const std::string& choose_mail_id);

    Widget<Button> mailButton;
    Widget<Picture> mailClose, mailOpen;       // whether it has been read: as a picture,
    Widget<SceneObject> mailNoRead, mailRead;  // and in a word
    Widget<Text> titleText, sendPeopleText, timeText, deleteTimeText;
    Widget<Picture> addGoods;
    Widget<SceneObject> red_dot;

  private:
    void ClickMail();

    std::string cur_mail_id_;
};

struct MailGridItemModel {
    S2C_MailVO s2C_MailVO;
    std::string current_mail_id;
};
struct MailBasicGridAdapter : ListOf<MailGridItemModel, MailItem, &MailGridItemModel::s2C_MailVO,
                                     &MailGridItemModel::current_mail_id> {
    void SetData(const std::vector<S2C_MailVO>& mails, const std::string& current_mail_id) {
        Fill(mails, [&](const S2C_MailVO& mail) { return MailGridItemModel{mail, current_mail_id}; });
    }
};

// The mailbox: the list of letters, and the open one.
class MailUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();

    Widget<Button> close_button;  // the mailbox's state listens to it
    Widget<MailBasicGridAdapter> mailBasicGridAdapter;
    Widget<SceneObject> has_no_message;
    Widget<Button> del_button, get_button;
    Widget<MailDescUI> descUI;

  private:
    void AskForMails();
    void GetAllMail();
    void RefreshCurMail(const S2C_MailVO& mail);

    void OpenReadMail(const std::string& mail_id);
    void CloseReadMail();
    void GetListMail();
    void FillList();
    void ClickGetAllAward();
    void ClickDelMail();

    std::string current_mail_id_;  // the one that is read
};

}  // namespace game
