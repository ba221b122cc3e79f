/*
 * Checks the order in which MailBox shows letters and when it sets the red dot for mail.
 * GetAllMail sorts what it is given, RefreshCurMail replaces one letter in its place, and
 * UpdateMailList keeps the order of the server. The tests work on singletons without a fixture.
 */
#include "app/stores/belongings/mail_box.h"

#include <gmock/gmock.h>

#include "app/services/red_dot_manager.h"
#include "config/constants/mail_state.h"

namespace game {
namespace {

const std::vector<S2C_UserResourcesVO> gold = {{.type = 0, .count = 5}};
const std::vector<S2C_ItemReward> tea = {{.id = 100001, .count = 1}};

std::vector<std::string> Ids() {
    std::vector<std::string> ids;
    for (const S2C_MailVO& mail : MailBox::Instance().Mails()) ids.push_back(mail.mail_id);
    return ids;
}

TEST(MailBox, ShowsFirstWhatWantsSomethingOfThePlayer) {
    MailBox& box = MailBox::Instance();
    // Unread letters come first, then read ones with a reward still to take, then the rest, each
    // group from new to old: 7, 1, then 3, 2, then 9, 8.
    const S2C_MailList list{
        .mails = {
            {.mail_id = "taken", .state = MailState::taken, .resources = gold, .send_time = 9},
            {.mail_id = "read", .state = MailState::read, .send_time = 8},
            {.mail_id = "tea", .state = MailState::read, .item_rewards = tea, .send_time = 2},
            {.mail_id = "gold", .state = MailState::read, .resources = gold, .send_time = 3},
            {.mail_id = "old", .state = MailState::unread, .send_time = 1},
            {.mail_id = "new", .state = MailState::unread, .send_time = 7},
        }};
    box.GetAllMail(list);
    EXPECT_THAT(Ids(), testing::ElementsAre("new", "old", "gold", "tea", "taken", "read"));
    // A change of one leaves the others where they are.
    box.RefreshCurMail({.mail_id = "new", .state = MailState::read});
    EXPECT_THAT(Ids(), testing::ElementsAre("new", "old", "gold", "tea", "taken", "read"));
    EXPECT_EQ(box.TryGetMailData("new")->state, MailState::read);
    box.UpdateMailList(list);
    EXPECT_EQ(Ids().front(), "taken") << "in the server's order";
    EXPECT_EQ(box.TryGetMailData("nowhere"), nullptr);
}

TEST(MailBox, MarksTheHallWhileSomethingIsNew) {
    // A letter counts while it is unread or its reward is waiting; is_show doesn't change that,
    // and a taken reward does.
    const struct {
        S2C_MailVO mail;
        bool is_red;
    } cases[] = {
        {{.state = MailState::unread}, true},
        {{.state = MailState::read}, false},
        {{.state = MailState::read, .resources = gold}, true},
        {{.state = MailState::read, .item_rewards = tea, .is_show = true}, true},
        {{.state = MailState::taken, .item_rewards = tea}, false},
    };
    for (const auto& c : cases) {
        // Each call replaces the whole list, so no case sees the letter of the one before.
        MailBox::Instance().GetAllMail({.mails = {c.mail}});
        EXPECT_EQ(RedDotManager::Instance().CheckRedDot(static_cast<int32_t>(RedDotType::MAIL)), c.is_red);
    }
    // Both singletons outlive the test and would carry the last letter and its dot onward.
    MailBox::Instance().Clear();
    RedDotManager::Instance().Clear();
}

}  // namespace
}  // namespace game
