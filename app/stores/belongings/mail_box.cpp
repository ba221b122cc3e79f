#include "app/stores/belongings/mail_box.h"

#include <algorithm>
#include <utility>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/new_things_event.h"
#include "app/stores/lookups.h"
#include "app/stores/server.h"
#include "app/text/reward_lists.h"
#include "config/constants/mail_state.h"
#include "net/messages/mail.h"

namespace game {

namespace {

int WeightOf(const S2C_MailVO& mail) {
    if (mail.state == MailState::unread) return 2;
    return mail.state != MailState::taken && MailBox::HasAttachments(mail) ? 1 : 0;
}

bool SortMembers(const S2C_MailVO& a, const S2C_MailVO& b) {
    const int weight_a = WeightOf(a);
    const int weight_b = WeightOf(b);
    return weight_a != weight_b ? weight_a > weight_b : a.send_time > b.send_time;
}

}  // namespace

const S2C_MailVO* MailBox::TryGetMailData(const std::string& mail_id) const {
    return FindWith(mailVos_, &S2C_MailVO::mail_id, mail_id);
}

bool MailBox::IsMarked(const S2C_MailVO& mail) {
    return mail.state == MailState::unread || (!mail.is_show && WeightOf(mail) > 0);
}

bool MailBox::GetMailRedMark() const {
    return std::ranges::any_of(mailVos_, [](const S2C_MailVO& mail) { return WeightOf(mail) > 0; });
}

void MailBox::Take(const std::string& mail_id) {
    taking_ = {mail_id};
    Server::Send(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE, {.mail_id = mail_id, .state = MailState::taken});
}

void MailBox::TakeAll() {
    taking_.clear();
    for (const S2C_MailVO& mail : mailVos_) {
        if (mail.state != MailState::taken) taking_.push_back(mail.mail_id);
    }
    Server::Send(C2S_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE);
}

// One sum of each thing, whichever letters it came with.
void MailBox::ShowTaken() {
    std::vector<ItemAnyInfo> taken;
    for (const std::string& mail_id : std::exchange(taking_, {})) {
        const S2C_MailVO* mail = TryGetMailData(mail_id);
        if (!mail || mail->state != MailState::taken) continue;
        for (const ItemAnyInfo& reward : RewardLists::GetAnyInfoList(mail->resources, mail->item_rewards)) {
            const auto same = std::ranges::find_if(taken, [&](const ItemAnyInfo& other) {
                return other.item_type == reward.item_type && other.item_id == reward.item_id;
            });
            if (same == taken.end()) {
                taken.push_back(reward);
            } else {
                same->item_count += reward.item_count;
            }
        }
    }
    if (!taken.empty()) EVENT_DEFINE::NEW_THINGS.Raise(taken);
}

void MailBox::GetAllMail(const S2C_MailList& list) {
    mailVos_ = list.mails;
    std::ranges::stable_sort(mailVos_, SortMembers);
    ShowTaken();
    TellChange();
}

void MailBox::UpdateMailList(const S2C_MailList& list) {
    EndTaking();
    mailVos_ = list.mails;
    TellChange();
}

void MailBox::RefreshCurMail(const S2C_MailVO& mail) {
    if (mail.state == MailState::taken) EndTaking();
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
