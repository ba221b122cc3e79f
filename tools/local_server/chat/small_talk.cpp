#include "tools/local_server/chat/small_talk.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <span>
#include <string_view>

#include "config/constants/chat_channel_type.h"
#include "engine/core/text.h"
#include "tools/local_server/chat/chat_service.h"
#include "tools/local_server/ornaments/ornaments.h"

namespace game {

namespace {

constexpr std::string_view to_everybody[] = {
    "雾岭关最后一波总漏怪，谁有办法？",
    "弯道放个减速的，出口站火力，稳过。",
    "今天的首领打了三十万，再升一级就能上四十万了。",
    "石头攒够了，先给谁升品质好？",
    "我一般先升伤害最高的那个。",
    "高塔第三难度的小怪跑得好快……",
    "带两个群攻，别全是单体。",
    "刚睡醒，体力满了，开刷。",
    "谁还没领今天的信？里面有磨刀石。",
    "新来的别急着突破，银子不够会卡住的。",
    "昨晚那局差一滴血，气得我多打了两把。",
    "换了张地图皮肤，下雪的，好看。",
    "有没有人一起打守护远征？我在房间里等。",
    "羁绊凑齐三个以后伤害差好多！",
    "我的团团今天居然暴击了。",
    "出门一趟，回来继续。",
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
    const S2C_UserInfo& character = person.player.character;
    tolvi::OrderedMap<int32_t, int32_t> worn;
    for (const auto& [kind, ornament] : WornBy(person.player)) worn[kind] = ornament.id;
    return {.name = character.name,
            .session_id = person.player.id,
            .level = character.level,
            .chat_channel_type = static_cast<int32_t>(page),
            .parameter = "empty",
            .ornament_map = worn,
            .image = character.image};
}

}  // namespace

SmallTalk::SmallTalk(ChatService& chat) : chat_(chat) {
    chat.opened = [this](const std::string& channel) { Remember(channel); };
    chat.heard = [this](const S2C_SendMessageVO& line, const ChatVO& sender) { Hear(line, sender); };
}

// Somebody has talked there before the first player came.
void SmallTalk::Remember(const std::string& channel) {
    constexpr int32_t lines = 6;
    constexpr int32_t pause = 170;  // seconds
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
        // He files the chat under the channel of the one with whom he has it.
        ChatVO answer = SignedBy(*person, static_cast<ChatChannelType>(sender.chat_channel_type));
        answer.channel_id = line.channel_id;
        answers_.push_back({now_ + Pause(2, 5), sender.channel_id, AnyOf(alone, random_), answer});
    } else if (std::ranges::count(worlds_, line.channel_id) && IsGreeting(line.message)) {
        std::string text = AnyOf(welcomes, random_);
        text.replace(text.find("{0}"), 3, sender.name);
        answers_.push_back({now_ + Pause(2, 4), line.channel_id, text,
                            SignedBy(Anybody(), ChatChannelType::Chat_Channel_World)});
    }
}

void SmallTalk::Tick(Clock::time_point now) {
    now_ = now;
    const auto due = std::stable_partition(answers_.begin(), answers_.end(),
                                           [now](const Answer& answer) { return answer.due > now; });
    const std::vector<Answer> said(due, answers_.end());
    answers_.erase(due, answers_.end());
    for (const Answer& answer : said) chat_.Say(answer.channel, answer.text, answer.sender);

    if (now < next_) return;
    next_ = now + Pause(25, 70);
    for (const std::string& channel : worlds_) {
        if (chat_.IsHeard(channel)) SayNext(channel, 0);
    }
}

// They take up what the one before has said, so the lines stay in their order.
void SmallTalk::SayNext(const std::string& channel, int32_t seconds_ago) {
    const std::string line(to_everybody[next_line_++ % std::size(to_everybody)]);
    const ChatVO sender = SignedBy(Anybody(), ChatChannelType::Chat_Channel_World);
    seconds_ago > 0 ? chat_.Remember(channel, line, sender, seconds_ago) : chat_.Say(channel, line, sender);
}

// Who is in the game.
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
