// For --screen: letters of every kind, more than there is room for.
#include "app/feature.h"
#include "app/stores/belongings/mail_box.h"
#include "app/stores/server.h"
#include "config/constants/mail_state.h"
#include "net/messages/mail.h"
#include "ui/mail/mail_events.h"
#include "ui/mail/mail_ui.h"

namespace game {

namespace {

void ShowManyLetters(MailUI& mail) {
    constexpr int64_t hour = 3'600'000;
    const int64_t now = Server::Now();
    const std::vector<S2C_UserResourcesVO> gold = {{.type = 0, .count = 1'234'567}};
    const std::vector<S2C_ItemReward> tea = {{.id = 100001, .count = 3}};
    std::string story;
    for (int line = 1; line <= 80; ++line) story += "守护者，山路难走，你总算到了，关上的灯还亮着。\n";
    const S2C_MailVO kinds[] = {
        {.title = "赛季奖励",
         .content = "你在本赛季到达了钻石段位。请收下这份谢礼，新的赛季从明天开始。",
         .resources = {{.type = 0, .count = 5000}, {.type = 1, .count = 200}},
         .item_rewards = {{.id = 600200, .count = 1}, {.id = 100001, .count = 3}}},
        {.title = "一封标题很长很长的信，长得一行怎么也写不下",
         .content = story,
         .resources = {{.type = 0, .count = 5}, {.type = 1, .count = 6}, {.type = 21, .count = 7}},
         .item_rewards = std::vector<S2C_ItemReward>(20, tea.front()),
         .sender = "名字也很长的守关人和他的朋友们"},
        {.title = "礼品码",
         .content = "把它填在活动页上，礼物就会寄来。",
         .attachment = R"({"cdk": "MIST-7K2P-44QX"})"},
        {.title = "我们想听听你的意见",
         .content = "有什么想说的，告诉我们吧。",
         .attachment = R"({"wechat_url": "x"})"},
        {.title = "公会远征结算", .content = "第三名。", .resources = gold, .is_show = true},
        {.title = "维护公告", .content = "今夜修补西墙。"},
    };
    S2C_MailList list;
    for (int i = 0; i < 200; ++i) {
        S2C_MailVO& letter = list.mails.emplace_back(kinds[static_cast<size_t>(i) % std::size(kinds)]);
        letter.mail_id = std::to_string(i);
        letter.state = i < 10 ? MailState::unread : i < 20 ? MailState::read : MailState::taken;
        if (letter.sender.empty()) letter.sender = "守关人";
        letter.send_time = now - i * hour;
        letter.expire_time = now + (i + 1) * 5 * hour;
    }
    mail.Open();
    MailBox::Instance().GetAllMail(list);
    EVENT_DEFINE::OPEN_READ_MAIL.Raise("0");
}

constexpr TrialRow trials[] = {
    Trial<MailUI, ShowManyLetters>("test/mail"),
};

}  // namespace

namespace features {
extern const Feature mail_trials{.trials = trials};
}

}  // namespace game
