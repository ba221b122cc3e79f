#include <gmock/gmock.h>

#include "config/constants/mail_state.h"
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

}  // namespace
}  // namespace game
