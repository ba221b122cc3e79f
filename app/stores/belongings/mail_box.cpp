#include "app/stores/belongings/mail_box.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/lookups.h"
#include "config/constants/mail_state.h"

namespace game {

namespace {

int WeightOf(const S2C_MailVO& mail) {
    if (mail.state == MailState::unread) return 2;
    return mail.state == MailState::read && MailBox::HasAttachments(mail) ? 1 : 0;
}

bool StandsBefore(const S2C_MailVO& a, const S2C_MailVO& b) {
    const int weight_a = WeightOf(a);
    const int weight_b = WeightOf(b);
    return weight_a != weight_b ? weight_a > weight_b : a.send_time > b.send_time;
}

}  // namespace

const S2C_MailVO* MailBox::TryGetMailData(const std::string& mail_id) const {
    return FindWith(mailVos_, &S2C_MailVO::mail_id, mail_id);
}

bool MailBox::GetMailRedMark() const {
    return std::any_of(mailVos_.begin(), mailVos_.end(), [](const S2C_MailVO& mail) {
        return mail.state == MailState::unread || (mail.state != MailState::taken && HasAttachments(mail));
    });
}

void MailBox::GetAllMail(const S2C_MailList& list) {
    mailVos_ = list.mails;
    std::stable_sort(mailVos_.begin(), mailVos_.end(), StandsBefore);
    TellChange();
}

void MailBox::UpdateMailList(const S2C_MailList& list) {
    mailVos_ = list.mails;
    TellChange();
}

void MailBox::RefreshCurMail(const S2C_MailVO& mail) {
    for (S2C_MailVO& known : mailVos_) {
        if (known.mail_id == mail.mail_id) known = mail;
    }
    TellChange();
}

void MailBox::TellChange() const {
    const bool has_news = GetMailRedMark();
    // The server tells of the hall's dot only when a letter comes.
    RedDotManager::Instance().Update(
        {.operate_reddot_map = {{static_cast<int32_t>(RedDotType::MAIL), {.has_red = has_news ? 1 : 0}}}});
    EVENT_DEFINE::REFRESH_REDMARK_MAIL.Raise(has_news);
    EVENT_DEFINE::GET_LIST_MAIL.Raise();
}

}  // namespace game

INSTANCE(game::MailBox)
