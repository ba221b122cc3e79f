#include <algorithm>
#include <functional>
#include <optional>

#include "base/utils.h"
#include "config/constants/game_names.h"
#include "config/constants/mail_state.h"
#include "net/messages/account_records.h"
#include "net/messages/mail.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/server_feature.h"

namespace game {

namespace {

constexpr int64_t minute = 60'000;
constexpr int64_t day = 24 * 60 * minute;

// Adds the letters that all new players get.
void BringGreetings(const Players& players, Mailbox& box) {
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    const std::vector<S2C_MailVO> greetings = players.Start().Of(S2C_MESSAGE_TYPE::MAIL_GET_ALL).mails;
    for (; static_cast<size_t>(box.greetings) < greetings.size(); ++box.greetings) {
        S2C_MailVO& mail = box.mails.emplace_back(greetings[static_cast<size_t>(box.greetings)]);
        mail.send_time = now - box.greetings;  // in this order
        mail.expire_time = now + 30 * day;
    }
}

bool CanBeTaken(const S2C_MailVO& mail) {
    const bool has_attachments = !mail.resources.empty() || !mail.item_rewards.empty();
    return has_attachments && !mail.is_show && mail.state != MailState::taken;
}

// What was attached to the letters of one request.
struct Attachments {
    std::vector<S2C_UserResourcesVO> resources;
    std::vector<S2C_ItemReward> items;

    void TakeFrom(S2C_MailVO& mail) {
        if (!CanBeTaken(mail)) return;
        resources.insert(resources.end(), mail.resources.begin(), mail.resources.end());
        items.insert(items.end(), mail.item_rewards.begin(), mail.item_rewards.end());
        mail.state = MailState::taken;
    }
    Messages GiveTo(Player& player) const {
        if (resources.empty() && items.empty()) return {};
        return Players::Give(player, resources, items);
    }
};

void DropExpired(Mailbox& box) {
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    for (S2C_MailVO& mail : box.mails) {
        const bool has_waited = mail.send_time > box.seen_at && CanBeTaken(mail);
        if (has_waited) mail.expire_time = std::max(mail.expire_time, now + 7 * day);
    }
    std::erase_if(box.mails, [now](const S2C_MailVO& mail) { return mail.expire_time < now; });
    box.seen_at = now;
}

// Changes the state of letters. A repeated request gets the present state, and gives nothing twice.
Messages UpdateMail(const Asked& asked, const C2S_UpdateMail& wanted) {
    std::optional<S2C_MailVO> changed;
    Messages messages;
    asked.players.Change(asked.player, mailbox, [&](Mailbox& box, Player& player) {
        const auto mail = std::find_if(box.mails.begin(), box.mails.end(), [&](const S2C_MailVO& mail) {
            return mail.mail_id == wanted.mail_id;
        });
        if (mail == box.mails.end()) return;
        Attachments attachments;
        if (wanted.state == MailState::taken) attachments.TakeFrom(*mail);
        messages = attachments.GiveTo(player);
        // Of one that only shows what was given, nothing is left to be taken.
        if (mail->state == MailState::unread)
            mail->state = mail->is_show ? MailState::taken : MailState::read;
        changed = *mail;
    });
    if (!changed) {
        return {Say(S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE_ERROR,
                    {.error_code = static_cast<int32_t>(MAIL_ERROR_TYPE::MAIL_NOT_EXISTS)})};
    }
    messages.push_back(Say(S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE, *changed));
    return messages;
}

// The latest first. Clients sort them when a player opens his mailbox, but leave later answers as they are.
S2C_MailList ListOf(const Mailbox& box) {
    S2C_MailList list{.mails = box.mails};
    std::ranges::stable_sort(list.mails, std::greater(), &S2C_MailVO::send_time);
    return list;
}

Messages ListMails(const Asked& asked) {
    return {Say(S2C_MESSAGE_TYPE::MAIL_GET_ALL, ListOf(asked.players.Find(asked.player, mailbox)))};
}

Messages TakeAll(const Asked& asked) {
    S2C_MailList list;
    Messages messages;
    asked.players.Change(asked.player, mailbox, [&](Mailbox& box, Player& player) {
        Attachments attachments;
        for (S2C_MailVO& mail : box.mails) attachments.TakeFrom(mail);
        messages = attachments.GiveTo(player);
        list = ListOf(box);
    });
    messages.push_back(Say(S2C_MESSAGE_TYPE::MAIL_ONE_KEY_RECEIVE, list));
    return messages;
}

// Deletes the letters that are read and have no attachment left.
Messages DeleteAll(const Asked& asked) {
    S2C_MailList list;
    asked.players.Change(asked.player, mailbox, [&](Mailbox& box, Player&) {
        std::erase_if(box.mails, [](const S2C_MailVO& mail) {
            return mail.state != MailState::unread && !CanBeTaken(mail);
        });
        list = ListOf(box);
    });
    return {Say(S2C_MESSAGE_TYPE::MAIL_ONE_KEY_DELETE, list)};
}

Messages TellMail(const Asked& asked) {
    bool has_news = false;
    asked.players.Change(asked.player, mailbox, [&](Mailbox& box, Player&) {
        BringGreetings(asked.players, box);
        DropExpired(box);
        has_news = std::any_of(box.mails.begin(), box.mails.end(), [](const S2C_MailVO& mail) {
            return mail.state == MailState::unread || CanBeTaken(mail);
        });
    });
    return {NewMail(has_news)};
}

namespace ask = C2S_MESSAGE_TYPE;
constexpr ServerAnswer answers[] = {
    On<ask::MAIL_GET_ALL, ListMails>(),
    On<ask::MAIL_STATE_UPDATE, UpdateMail>(),
    On<ask::MAIL_ONE_KEY_RECEIVE, TakeAll>(),
    On<ask::MAIL_ONE_KEY_DELETE, DeleteAll>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature mail{.answers = answers, .after_login = TellMail, .after_return = TellMail};
}

}  // namespace game
