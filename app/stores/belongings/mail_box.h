#pragma once

#include <string>
#include <vector>

#include "app/stores/store.h"
#include "net/messages/mail_records.h"

namespace game {

// The player's letters. The server owns them: every change is a request, and what it answers takes the place
// of what is here. Main thread only.
class MailBox {
  public:
    static MailBox& Instance() { return Store<MailBox>(); }

    const std::vector<S2C_MailVO>& Mails() const { return mailVos_; }
    // Null when there is no such letter.
    const S2C_MailVO* TryGetMailData(const std::string& mail_id) const;
    // Whether one is unread, or has something that isn't taken.
    bool GetMailRedMark() const;
    // Whether the letter itself is marked. One that only shows what was given isn't, once it's read.
    static bool IsMarked(const S2C_MailVO& mail);

    static bool HasAttachments(const S2C_MailVO& mail) {
        return !mail.resources.empty() || !mail.item_rewards.empty();
    }

    // Asks for what is attached. The server gives it and tells so; if that is lost on the way, the next list
    // says which letters are taken, and the player sees what he has got out of them.
    void Take(const std::string& mail_id);
    void TakeAll();
    void EndTaking() { taking_.clear(); }  // told, or refused

    // ---- what the server answers; the screens hear of it by "GET_LIST_MAIL"
    // New ones first, then those with something to take, each from the latest.
    void GetAllMail(const S2C_MailList& list);
    // In its own order, after a request for all of them.
    void UpdateMailList(const S2C_MailList& list);
    void RefreshCurMail(const S2C_MailVO& mail);

    // With another player.
    void Clear() {
        mailVos_.clear();
        taking_.clear();
    }

  private:
    void ShowTaken();
    void TellChange() const;

    std::vector<S2C_MailVO> mailVos_;
    std::vector<std::string> taking_;  // ids
};

}  // namespace game
