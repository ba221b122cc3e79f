#include "tools/local_server/guilds/sample_guilds.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

namespace {

constexpr int32_t first_guild = 10'237, guild_count = 120;
constexpr int32_t first_person = 91'001;

constexpr std::string_view known_guilds[] = {"长夜灯", "山海令", "雾中茶馆"};  // of People()
constexpr std::string_view places[] = {"青云", "落星", "北辰", "赤霄", "听雨", "沧浪", "踏雪", "归雁",
                                       "流火", "惊蛰", "白鹭", "无涯", "墨竹", "烈风", "孤舟", "扶摇",
                                       "寒江", "金戈", "桃源", "星河", "沉香", "破晓", "望月", "长歌"};
constexpr std::string_view kinds[] = {"阁", "山庄", "镖局", "书院", "盟"};
constexpr std::string_view icons[] = {"guild/lantern-flame",  "guild/mountains",    "guild/teapot-leaves",
                                      "guild/lion",           "guild/eagle-emblem", "guild/dragon-head",
                                      "guild/crossed-swords", "guild/lotus-flower", "guild/wolf-head"};
constexpr std::string_view words[] = {
    "每晚八点远征，有空就来，没空也别退。", "不强求上线，聊得来就行。",   "冲榜，每天打满，不打别来。",
    "新人友好，有问必答，装备管够。",       "下班后的小酒馆，安静打塔。",
};

constexpr std::string_view first_names[] = {"阿", "小", "老", "大", "青", "白", "墨", "云", "风",
                                            "雪", "晚", "夜", "星", "南", "北", "江", "秋", "夏"};
constexpr std::string_view last_names[] = {"石头", "栗子", "不归", "知秋", "舟",   "渔夫", "竹影", "拾柴",
                                           "掌柜", "闲人", "先生", "听雨", "饮茶", "问路", "不眠", "打铁",
                                           "种豆", "归人", "看山", "桥头", "半夏", "扫雪", "敲钟", "望潮"};

struct Sample {
    std::vector<GuildRecord> guilds;
    std::vector<Person> people;
};

// Makes a person like the sample player with the nearest level, but with another name.
Person Draw(int32_t id, int32_t level, const std::string& guild) {
    const std::span<const Person> known = People();
    const auto like = std::ranges::min_element(
        known, {}, [&](const Person& one) { return std::abs(one.player.character.level - level); });
    Person person{.player = like->player, .guild = guild};
    const auto number = static_cast<size_t>(id - first_person);
    S2C_UserInfo& character = person.player.character;
    person.player.id = character.session_id = id;
    character.level = level;
    character.name = first_names[number % std::size(first_names)];
    character.name += last_names[(number * 7 + number / std::size(first_names)) % std::size(last_names)];
    character.introduction.clear();
    const int32_t hours[] = {0, 0, 2, 9, 20, 50, 0, 130};
    person.minutes_away = hours[number * 5 % 8] * 60;
    return person;
}

Sample DrawAll() {
    Sample sample;
    int32_t next = first_person;
    for (int32_t place = 0; place < guild_count; ++place) {
        const auto at = static_cast<size_t>(place);
        GuildRecord guild;
        std::string name(place < 3 ? known_guilds[at] : places[at % std::size(places)]);
        if (place >= 3) name += kinds[at / std::size(places) % std::size(kinds)];
        std::vector<std::pair<int32_t, int32_t>> members;  // level, player
        for (const Person& person : People()) {
            if (person.guild == name) members.emplace_back(person.player.character.level, person.player.id);
        }
        // Strong guilds have members of higher levels, but all have some beginners.
        const int32_t highest = 57 - place * 2 / 5, count = 4 + (place * 7 + 14) % 15;
        for (int32_t i = 0; i < count; ++i) {
            const int32_t level = std::max(highest - i * 3, 3 + i % 4);
            sample.people.push_back(Draw(next, level, name));
            members.emplace_back(level, next++);
        }
        std::ranges::stable_sort(members, std::greater(), &std::pair<int32_t, int32_t>::first);
        for (const auto& [level, player] : members) {
            const size_t seat = guild.seats.size();
            const GuildTitle title = seat == 0  ? GuildTitle::Leader
                                     : seat < 3 ? GuildTitle::Elder
                                                : GuildTitle::Member;
            guild.seats.push_back({.player = player,
                                   .title = static_cast<int32_t>(title),
                                   .contribution = level * (20 - static_cast<int32_t>(seat) % 5)});
        }
        const int32_t guild_level = 10 - place * 9 / (guild_count - 1);
        guild.info = {.guild_id = first_guild + place,
                      .guild_name = name,
                      .guild_declare = std::string(words[at % std::size(words)]),
                      .guild_proclamation = std::string(words[(at + 3) % std::size(words)]),
                      .icon = std::string(icons[at % std::size(icons)]),
                      .level = guild_level,
                      .join_condition = place % 7 == 6 ? 3 : place % 2 + 1,
                      .leader_id = guild.seats.front().player,
                      .contribution = guild_level * 120 + place};
        sample.guilds.push_back(std::move(guild));
    }
    return sample;
}

const Sample& All() {
    static const Sample sample = DrawAll();
    return sample;
}

}  // namespace

std::span<const GuildRecord> SampleGuilds() {
    return All().guilds;
}
const GuildRecord* FindSampleGuild(int32_t guild) {
    const bool is_one = guild >= first_guild && guild < first_guild + guild_count;
    return is_one ? &All().guilds[static_cast<size_t>(guild - first_guild)] : nullptr;
}
const GuildRecord* SampleGuildOf(int32_t player) {
    const Person* person = FindPerson(player);
    if (!person || person->guild.empty()) return nullptr;
    const auto guild = std::ranges::find(All().guilds, person->guild,
                                         [](const GuildRecord& one) { return one.info.guild_name; });
    return guild == All().guilds.end() ? nullptr : &*guild;
}

const Person* FindGuildPerson(int32_t id) {
    constexpr int32_t most = guild_count * 18;
    if (id < first_person || id >= first_person + most) return nullptr;
    const std::vector<Person>& people = All().people;
    const auto place = static_cast<size_t>(id - first_person);
    return place < people.size() ? &people[place] : nullptr;
}

}  // namespace game
