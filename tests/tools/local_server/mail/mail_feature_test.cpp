#include <gmock/gmock.h>

#include "base/utils.h"
#include "config/constants/mail_state.h"
#include "net/messages/account.h"
#include "net/messages/mail.h"
#include "tests/tools/local_server/together.h"
#include "tools/local_server/mail/mailbox.h"

namespace game {
namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Clients show these answers as they are, so letters would change places when a player takes everything.
TEST_F(Together, GetTheirLatestLettersFirst) {
    players.Change([&](Changes& all) {
        std::vector<S2C_MailVO>& mails = all.Of(anna.id, mailbox).mails;
        mails = {{.mail_id = "old", .state = MailState::taken, .send_time = 1},
                 {.mail_id = "new", .state = MailState::unread, .send_time = 3},
                 {.mail_id = "middle", .state = MailState::unread, .send_time = 2}};
    });
    const auto ids = [](const S2C_MailList& list) {
        std::vector<std::string> all;
        for (const S2C_MailVO& mail : list.mails) all.push_back(mail.mail_id);
        return all;
    };
    EXPECT_THAT(ids(anna.Ask(ask::MAIL_ONE_KEY_RECEIVE, answer::MAIL_ONE_KEY_RECEIVE)),
                testing::ElementsAre("new", "middle", "old"));
    EXPECT_THAT(ids(anna.Ask(ask::MAIL_ONE_KEY_DELETE, answer::MAIL_ONE_KEY_DELETE)),
                testing::ElementsAre("new", "middle"));
}

// What he has won waits until he has been there once.
TEST_F(Together, FindGiftsThatCameLongAgo) {
    constexpr int64_t day = int64_t{24} * 60 * 60 * 1000;
    const int64_t today = tolvi::Utils::GetCurrentMillisecond();
    const auto ids_after_login = [&] {
        anna.AskById(ask::GET_USER_DATA, C2S_GetUserInfo());
        std::vector<std::string> all;
        for (const S2C_MailVO& mail : anna.Ask(ask::MAIL_GET_ALL, answer::MAIL_GET_ALL).mails)
            all.push_back(mail.mail_id);
        return all;
    };
    const auto grow_older = [&](int64_t days) {
        players.Change(anna.id, mailbox, [&](Mailbox& box, Player&) {
            box.seen_at -= days * day;
            for (S2C_MailVO& mail : box.mails) {
                mail.send_time -= days * day;
                mail.expire_time -= days * day;
            }
        });
    };
    players.Change(anna.id, mailbox, [&](Mailbox& box, Player&) {
        box.mails.clear();
        box.seen_at = today - day;
        box.Put({.mail_id = "news"});
        box.Put({.mail_id = "prize", .resources = {{.type = 1, .count = 3000}}});
    });
    grow_older(90);
    EXPECT_THAT(ids_after_login(), testing::ElementsAre("prize"));
    grow_older(8);
    EXPECT_THAT(ids_after_login(), testing::IsEmpty());
}

}  // namespace
}  // namespace game
