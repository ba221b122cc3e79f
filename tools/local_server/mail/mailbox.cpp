#include "tools/local_server/mail/mailbox.h"

#include <utility>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/constants/mail_state.h"
#include "tools/local_server/red_dots.h"

namespace game {

RECORD(Mailbox, greetings, mails, seen_at);

void Mailbox::Put(S2C_MailVO mail) {
    constexpr int64_t month = int64_t{30} * 24 * 60 * 60 * 1000;
    mail.state = MailState::unread;
    mail.send_time = tolvi::Utils::GetCurrentMillisecond();
    mail.expire_time = mail.send_time + month;
    if (mail.sender.empty()) mail.sender = "MAIL_SENDER";
    mails.push_back(std::move(mail));
}

// The red dot in the hall for new letters.
Said NewMail(bool has_news) {
    return TellRedDots({{RedDotType::MAIL, has_news}});
}

}  // namespace game
