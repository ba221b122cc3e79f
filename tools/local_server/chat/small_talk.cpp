#include "tools/local_server/chat/small_talk.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <span>
#include <string_view>

#include "config/constants/chat_channel_type.h"
#include "engine/core/text.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/chat/chat_service.h"

namespace game {

namespace {

// More than a client remembers, so that nobody reads a line twice.
constexpr std::string_view to_everybody[] = {
    "雾岭关最后一波总漏怪，谁有办法？",
    "弯道放个减速的，出口站火力，稳过。",
    "今天的首领打了三十万，再升一级就能上四十万了。",
    "卡攒够了，先给谁升品阶好？",
    "我一般先升伤害最高的那个。",
    "塔里噩梦难度的小怪跑得好快……",
    "带两个群攻，别全是单体。",
    "刚睡醒，体力满了，开刷。",
    "谁还没领守关人的信？里面有磨刀石。",
    "新来的别急着突破，银两不够会卡住的。",
    "昨晚那局差一滴血，气得我多打了两把。",
    "换了张地图皮肤，下雪的，好看。",
    "有没有人一起打守护远征？我在房间里等。",
    "羁绊凑齐三个以后伤害差好多！",
    "我的团团又睡着了，叫都叫不醒。",
    "出门一趟，回来继续。",
    "蛛林那些东西跑得太快了。",
    "带攻击范围大的，一打一片。",
    "塔里碰到个守火的老人，人真好。",
    "我也碰到了，回了六点生命。",
    "秋岭满山红叶，我都舍不得换图了。",
    "断桥要看住两边，别只守一头。",
    "世界首领的血也太厚了……",
    "能多打一点是一点。",
    "老麦提着草叉就上了，我真服他。",
    "双渡口的怪老是绕圈，怎么办？",
    "别留太多，越留越危险。",
    "雨下大了，正好在家守关。",
    "血旗大营过了！督军真硬。",
    "恭喜！我还在鬼哭坡听哭声。",
    "塔里的赌桌，我三次都没中。",
    "越往后越容易，就是心疼金币。",
    "先去吃饭，锅里的汤要溢了。",
    "深渊今天撑到多少波？",
    "比昨天多两波，满足了。",
    "群魔攻城好玩，终于轮到我放怪了。",
    "四方关我守哪道门好？",
    "哪道都一样，别丢就行。",
    "段位升了！今天可以歇歇了。",
    "厉害，我昨天刚掉了一段。",
    "白骨坡的走得慢，可真难打散。",
    "塔里捡到件遗物，射程多了一格。",
    "铜盾站着都能睡着，居然没漏怪。",
    "黑白双龙有人打过吗？",
    "打过，队友比英雄还要紧。",
    "雾岭茶喝一壶，主线又能多走一段。",
    "兽径那只猿王一捶胸，我就慌。",
    "我也是，手一抖就点错了。",
    "英雄之石打完，又想多养一个了。",
    "我就养五个，够用了。",
    "回来了，刚才谁说要打塔的？",
};
// True in each guild, also in one that was founded a minute ago.
constexpr std::string_view to_the_guild[] = {
    "今天签到了吗？别忘了。",       "签过了，公会币攒着换东西。",
    "新来的有不懂的，就在这里问。", "商店里的旧关令记得换，周一就重新上架了。",
    "晚上有人一起打守护远征吗？",   "塔里卡了三天，谁教教我站位？",
    "刚把弓手升到十级，伤害翻倍！", "这几天多签到，咱们往前冲两名。",
    "塔里的岔路，我总是选错。",     "先看好处再走，哪条都不亏。",
    "商店里那箱旧关令，我换了。",   "今天谁打世界首领了？",
    "打了，比昨天多一点点。",       "雾岭茶攒了好几壶，舍不得喝。",
    "下雨天最适合打塔了。",         "昨天掉了一段，今天打回来。",
};
constexpr std::string_view greetings[] = {"你好",   "大家好", "您好", "哈喽",  "嗨", "早上好",
                                          "晚上好", "在吗",   "有人", "hello", "hi"};
constexpr std::string_view welcomes[] = {"{0}，你好呀！", "嗨，{0}！今天打到第几关了？",
                                         "{0} 来啦，欢迎欢迎。", "你好 {0}，有不懂的就问。"};
constexpr std::string_view alone[] = {"在呢，怎么啦？", "哈哈，好的。", "我先把这局打完，马上。",
                                      "下次一起开房间吧！", "嗯嗯，我也这么想。"};

template <class Random>
std::string AnyOf(std::span<const std::string_view> lines, Random& random) {
    return std::string(lines[random() % lines.size()]);
}

bool IsGreeting(const std::string& text) {
    std::string small = text;
    std::ranges::transform(small, small.begin(), [](unsigned char sign) { return std::tolower(sign); });
    return std::ranges::any_of(greetings,
                               [&](std::string_view greeting) { return small.starts_with(greeting); });
}

ChatVO SignedBy(const Person& person, ChatChannelType page) {
    return {.session_id = person.player.id,
            .chat_channel_type = static_cast<int32_t>(page),
            .parameter = "empty"};
}

}  // namespace

SmallTalk::SmallTalk(ChatService& chat) : chat_(chat) {
    // Begins at another place each day, so that the lines differ.
    next_line_ = static_cast<size_t>(Calendar::Today()) * 5;
    next_of_guild_ = static_cast<size_t>(Calendar::Today()) * 3;
    chat.opened = [this](const std::string& channel) { Remember(channel); };
    chat.heard = [this](const S2C_SendMessageVO& line, const ChatVO& sender) { Hear(line, sender); };
}

// Fills a new channel with older messages, so that its first player doesn't find it empty.
void SmallTalk::Remember(const std::string& channel) {
    constexpr int32_t lines = 6, lines_of_guild = 3;
    constexpr int32_t pause = 170, pause_in_guild = 1300;  // seconds
    constexpr size_t most_channels = 1000;
    if (worlds_.size() + guilds_.size() >= most_channels) return;
    if (ChatService::GuildOf(channel) != 0) {
        if (!std::ranges::count(guilds_, channel)) guilds_.push_back(channel);
        for (int32_t left = lines_of_guild; left > 0; --left) SayInGuild(channel, left * pause_in_guild);
        next_in_guilds_ = now_ + Pause(60, 120);
        return;
    }
    if (channel.find("lobby_channel_id_") == channel.npos || !channel.ends_with(world)) return;
    worlds_.push_back(channel);
    for (int32_t left = lines; left > 0; --left) SayNext(channel, left * pause);
    next_ = now_ + Pause(8, 20);
}

void SmallTalk::Hear(const S2C_SendMessageVO& line, const ChatVO& sender) {
    if (const int32_t owner = ChatService::OwnerOf(line.channel_id); owner != 0) {
        const auto person =
            std::ranges::find(People(), owner, [](const Person& one) { return one.player.id; });
        if (person == People().end() || person->minutes_away > 0) return;
        // Clients file a private message under the channel of the other player, so the answer needs his.
        ChatVO answer = SignedBy(*person, static_cast<ChatChannelType>(sender.chat_channel_type));
        answer.channel_id = line.channel_id;
        answers_.push_back({now_ + Pause(2, 5), sender.channel_id, AnyOf(alone, random_), answer});
    } else if (IsGreeting(line.message)) {
        const bool is_of_guild = std::ranges::count(guilds_, line.channel_id) > 0;
        if (!is_of_guild && !std::ranges::count(worlds_, line.channel_id)) return;
        const Person* person = is_of_guild ? AnybodyOf(line.channel_id) : &Anybody();
        if (!person) return;
        std::string text = AnyOf(welcomes, random_);
        text.replace(text.find("{0}"), 3, sender.name);
        using enum ChatChannelType;
        answers_.push_back({now_ + Pause(2, 4), line.channel_id, text,
                            SignedBy(*person, is_of_guild ? Chat_Channel_Guild : Chat_Channel_World)});
    }
}

void SmallTalk::Tick(Clock::time_point now) {
    now_ = now;
    const auto due = std::stable_partition(answers_.begin(), answers_.end(),
                                           [now](const Answer& answer) { return answer.due > now; });
    const std::vector<Answer> said(due, answers_.end());
    answers_.erase(due, answers_.end());
    for (const Answer& answer : said) chat_.Say(answer.channel, answer.text, answer.sender);

    if (now >= next_in_guilds_) {
        next_in_guilds_ = now + Pause(180, 400);
        for (const std::string& channel : guilds_) {
            if (chat_.IsHeard(channel)) SayInGuild(channel, 0);
        }
    }
    if (now < next_) return;
    next_ = now + Pause(25, 70);
    for (const std::string& channel : worlds_) {
        if (chat_.IsHeard(channel)) SayNext(channel, 0);
    }
}

// Lines are said in their order, as each answers the one before.
void SmallTalk::SayNext(const std::string& channel, int32_t seconds_ago) {
    const std::string line(to_everybody[next_line_++ % std::size(to_everybody)]);
    const ChatVO sender = SignedBy(Anybody(), ChatChannelType::Chat_Channel_World);
    seconds_ago > 0 ? chat_.Remember(channel, line, sender, seconds_ago) : chat_.Say(channel, line, sender);
}

void SmallTalk::SayInGuild(const std::string& channel, int32_t seconds_ago) {
    const Person* person = AnybodyOf(channel);
    if (!person) return;
    const std::string line(to_the_guild[next_of_guild_++ % std::size(to_the_guild)]);
    const ChatVO sender = SignedBy(*person, ChatChannelType::Chat_Channel_Guild);
    seconds_ago > 0 ? chat_.Remember(channel, line, sender, seconds_ago) : chat_.Say(channel, line, sender);
}

const Person* SmallTalk::AnybodyOf(const std::string& guild_channel) {
    std::vector<const Person*> there;
    for (const int32_t member : chat_.MembersOfGuild(ChatService::GuildOf(guild_channel))) {
        const Person* person = FindPerson(member);
        if (person && person->minutes_away == 0 && person != last_) there.push_back(person);
    }
    return there.empty() ? nullptr : last_ = there[random_() % there.size()];
}

// A sample player who is online, but not the last one who spoke.
const Person& SmallTalk::Anybody() {
    std::vector<const Person*> there;
    for (const Person& person : People()) {
        if (person.minutes_away == 0 && &person != last_) there.push_back(&person);
    }
    return *(last_ = there[random_() % there.size()]);
}

SmallTalk::Clock::duration SmallTalk::Pause(int least, int most) {
    return std::chrono::milliseconds(
        1000 * least + static_cast<int>(random_() % static_cast<uint32_t>(1000 * (most - least))));
}

}  // namespace game
