#include "ui/mail/mail_ui.h"

#include <gmock/gmock.h>

#include "app/feature.h"
#include "app/stores/belongings/mail_box.h"
#include "app/trials/hear.h"
#include "config/constants/mail_state.h"
#include "config/constants/red_dot_type.h"
#include "net/messages/account.h"
#include "net/messages/mail.h"
#include "tests/ui/lists/fresh_rows.h"
#include "ui/canvases/hall_screens.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

const std::vector<S2C_ItemReward> tea = {{.id = 100001, .count = 3}};

class MailTest : public ScreenTest {
  protected:
    MailTest() { sent.clear(); }
    ~MailTest() override { MailBox::Instance().Clear(); }

    // As the server answers when the mailbox opens.
    void Fill(std::vector<S2C_MailVO> mails) {
        MailBox::Instance().GetAllMail({.mails = std::move(mails)});
        runtime.Frame();
        runtime.Frame();
    }
    const MailItem& Row(int index) const {
        return *mail.mailBasicGridAdapter->Object().Get<engine::ListView>()->RowOf(index)->Get<MailItem>();
    }

    MailUI& OpenMailbox() {
        LoadScene("main");
        HallScreens::Open<MailUI>([](MailUI& mail) { mail.Open(); });
        EXPECT_TRUE(Wait([] { return HallScreens::Held<MailUI>().Active(); }));
        return *HallScreens::Held<MailUI>();
    }

    MailUI& mail = OpenMailbox();
};

TEST_F(MailTest, EachRowTellsWhatItsLetterIs) {
    const struct {
        S2C_MailVO mail;
        bool is_closed, is_open, has_dot, has_goods;
    } cases[] = {
        {{.state = MailState::unread}, true, false, true, false},
        {{.state = MailState::read, .item_rewards = tea}, false, true, true, true},
        {{.state = MailState::read, .item_rewards = tea, .is_show = true}, false, true, false, true},
        {{.state = MailState::taken, .item_rewards = tea}, false, true, false, true},
        {{.state = 7, .resources = {{.type = 0, .count = 1}}}, false, false, true, false},
    };
    for (const auto& c : cases) {
        Fill({c.mail});
        const MailItem& row = Row(0);
        EXPECT_EQ(row.mailClose.Active(), c.is_closed);
        EXPECT_EQ(row.mailOpen.Active(), c.is_open);
        EXPECT_EQ(row.red_dot.Active(), c.has_dot);
        EXPECT_EQ(row.addGoods.Active(), c.has_goods);
    }
}

TEST_F(RowTest, ALetterShowsNothingOfTheOneBefore) {
    const std::vector<S2C_MailVO> letters = {
        {.mail_id = "a", .title = "甲", .state = MailState::unread, .item_rewards = tea, .sender = "守关人"},
        {.mail_id = "b", .state = MailState::taken, .send_time = 1'700'000'000'000},
    };
    ExpectNothingLeft<MailItem, S2C_MailVO>(
        letters, [](MailItem& row, const S2C_MailVO& letter) { row.SetData(letter, "a"); });
}

TEST_F(MailTest, ReadingOneTellsTheServerOnce) {
    Fill({{.mail_id = "a", .title = "甲", .state = MailState::unread, .send_time = 2},
          {.mail_id = "b", .title = "乙", .state = MailState::unread, .send_time = 1}});
    EXPECT_FALSE(mail.descUI.Active());
    Press(Row(1).mailButton);
    EXPECT_EQ(mail.descUI->titleText->Value(), "乙");
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::MAIL_STATE_UPDATE));
    // An answer about another letter changes nothing of the one that is read, and asks for nothing.
    MailBox::Instance().RefreshCurMail({.mail_id = "a", .title = "甲", .state = MailState::read});
    runtime.Frame();
    EXPECT_EQ(mail.descUI->titleText->Value(), "乙");
    EXPECT_EQ(sent.size(), 1);
    Press(mail.descUI->okButton);
    EXPECT_FALSE(mail.descUI.Active());
}

TEST_F(MailTest, ListsALetterThatComesMeanwhile) {
    const auto hear_of = [](RedDotType news) {
        game::Hear(S2C_MESSAGE_TYPE::RED_DOT_PUSH,
                   {.operate_reddot_map = {{static_cast<int32_t>(news), {.has_red = 1}}}});
    };
    hear_of(RedDotType::BACKPACK);
    EXPECT_THAT(sent, IsEmpty());
    hear_of(RedDotType::MAIL);
    EXPECT_THAT(sent, ElementsAre(C2S_MESSAGE_TYPE::MAIL_GET_ALL.id));
}

TEST_F(MailTest, OpensAgainWithTheFirstOnesInSight) {
    const std::vector<S2C_MailVO> letters(30);
    Fill(letters);
    mail.mailBasicGridAdapter->SetNormalizedPosition(0);
    mail.Object().SetActive(false);
    runtime.Frame();
    mail.Open();
    Fill(letters);
    EXPECT_EQ(mail.mailBasicGridAdapter->GetNormalizedPosition(), 1);
}

TEST_F(MailTest, ShowsALetterWithAllThatIsInIt) {
    const struct {
        S2C_MailVO mail;
        std::string text, code;
        bool has_way = false;
        bool can_take = false;
    } cases[] = {
        {{.content = "{0}点", .attachment_list = {"七"}}, "七点", ""},
        {{.content = "{0}点", .attachment = R"({"cdk":""})", .attachment_list = {"七"}}, "{0}点", ""},
        {{.content = "请收好", .attachment = R"({"cdk":"TOWER"})"}, "", "TOWER"},
        {{.content = "请联系", .attachment = R"({"wechat_url":"x"})"}, "请联系", "", true},
        {{.content = "坏的", .attachment = "{broken"}, "坏的", ""},
        {{.content = "茶", .state = MailState::read, .item_rewards = tea}, "茶", "", false, true},
        {{.content = "茶", .state = MailState::taken, .item_rewards = tea}, "茶", "", false, false},
    };
    MailDescUI& desc = *mail.descUI;
    mail.descUI.SetActive(true);
    for (const auto& c : cases) {
        SCOPED_TRACE(c.mail.content + c.mail.attachment);
        desc.SetData(c.mail);
        EXPECT_EQ(desc.messageText.Active() ? desc.messageText->Value() : "", c.text);
        EXPECT_EQ(desc.cdkeyObj.Active() ? desc.cdkeyText->Value() : "", c.code);
        EXPECT_EQ(desc.wechatUrlButton.Active(), c.has_way && HasState("GAME_STATE_MAIN_SETTING"));
        EXPECT_EQ(desc.getAwardButton.Active() && desc.getAwardButton->Interactable(), c.can_take);
    }
}

TEST_F(MailTest, AnEmptyMailboxSaysSo) {
    EXPECT_FALSE(mail.has_no_message.Active()) << "not before the server has said so";
    Fill({});
    EXPECT_TRUE(mail.has_no_message.Active());
    EXPECT_FALSE(mail.get_button.Active() || mail.del_button.Active());
    EXPECT_THAT(sent, IsEmpty());
}

}  // namespace
}  // namespace game
