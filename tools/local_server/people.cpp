/*
 * Turns a fixed table of sketches into complete sample players, once, on the first call of People,
 * and looks them up afterwards. Draw makes a player from each row and has Adorn put on the
 * ornaments; the row's place in the table decides the id. FindPerson searches these players first
 * and then the members of sample guilds, while Everybody joins their ids to those of the real
 * players. Nothing here is random, so each start of the server gives the same people.
 */
#include "tools/local_server/people.h"

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "tools/local_server/guilds/sample_guilds.h"

namespace game {

namespace {

// Ids are counted up from here in the order of the table: the first row gets 90001, the last of
// the 24 gets 90024. A new row in the middle therefore shifts the ids of all rows after it, and
// with them their ornaments, which are computed from the id.
constexpr int32_t first_sample_id = 90001;
constexpr int32_t boy = 0, girl = 1;
// In minutes, the unit of minutes_away: 3 * hour is 180.
constexpr int32_t hour = 60, day = 24 * hour;

struct Sketch {
    std::string_view name;
    int32_t gender;
    int32_t level;
    std::string_view avatar;
    int32_t minutes_away;
    // The order matters: Draw shows the first one on the profile and gives each following hero a
    // lower level.
    int32_t heroes[6];  // the strongest first
    // A row without a guild but with an introduction needs {} in this place, or the introduction
    // would become the guild.
    std::string_view guild = {};
    std::string_view introduction = {};
};

constexpr std::string_view lamp = "长夜灯", mountains = "山海令", tea = "雾中茶馆";

// Sorted by falling level. People keeps this order and promises the best first, so a new row
// belongs where its level fits.
constexpr Sketch sketches[] = {
    {"孤城不夜",
     boy,
     58,
     "djinn",
     0,
     {601100, 600300, 600400, 601200, 600800, 601000},
     lamp,
     "城门的灯，我来点。"},
    {"一壶浊酒",
     boy,
     55,
     "barbarian",
     12,
     {600500, 601400, 600900, 601900, 602000, 601300},
     mountains,
     "赢了喝酒，输了也喝。"},
    {"小满未满",
     girl,
     52,
     "deer",
     0,
     {600400, 600600, 601500, 602100, 600700, 602500},
     lamp,
     "海边的人，等风来。"},
    {"山有扶苏", girl, 49, "fairy", 0, {601300, 600800, 602300, 601500, 602800, 602700}, lamp},
    {"铁匠老周",
     boy,
     47,
     "goblin",
     3 * hour,
     {601400, 602000, 603500, 602600, 601600, 604200},
     mountains,
     "修甲，修剑，不修网络。"},
    {"听风的猫",
     girl,
     44,
     "fox",
     5,
     {600900, 601000, 602300, 603000, 603100, 604400},
     tea,
     "猫在键盘上，打错字别怪我。"},
    {"北境守夜人",
     boy,
     41,
     "archer",
     0,
     {600300, 601600, 601700, 602800, 603600, 604800},
     lamp,
     "每晚九点，守到天亮。"},
    {"糖炒栗子", girl, 38, "deer", 8 * hour, {602400, 602200, 601900, 602900, 603700, 604300}, tea},
    {"阿飞ing",
     boy,
     36,
     "centaur",
     0,
     {601000, 602300, 603100, 602800, 604000, 603800},
     mountains,
     "缺人就喊我。"},
    {"清蒸月亮",
     girl,
     33,
     "dove",
     2,
     {602500, 602100, 601500, 602700, 603900, 604700},
     tea,
     "今天也没有抽到想要的英雄。"},
    {"不会玩别骂",
     boy,
     31,
     "goblin",
     1 * day,
     {602000, 601800, 603200, 603500, 604100, 604500},
     {},
     "真的不会。"},
    {"雾里看花", girl, 28, "fairy", 0, {600600, 601500, 602700, 602900, 603900, 604300}, tea},
    {"三更灯火",
     boy,
     26,
     "djinn",
     40,
     {602200, 601900, 602600, 603700, 604300, 603600},
     lamp,
     "下班才能上线。"},
    {"老麦的草叉",
     boy,
     24,
     "barbarian",
     0,
     {601700, 603400, 604500, 604200, 604700, 604100},
     mountains,
     "种地的，也会守关。"},
    {"柚子茶",
     girl,
     21,
     "fox",
     2 * day,
     {602100, 602700, 603000, 603800, 604000, 604600},
     tea,
     "收集所有会飞的英雄。"},
    {"断桥残雪", boy, 19, "archer", 0, {602300, 602800, 603300, 603600, 603800, 604600}},
    {"Luna_07", girl, 17, "dove", 90, {601900, 602900, 603100, 604000, 604300, 604400}, {}, "hi :)"},
    {"半截粉笔", boy, 14, "centaur", 0, {601600, 603200, 603500, 604100, 604200, 604800}},
    {"早睡早起",
     girl,
     12,
     "deer",
     11 * hour,
     {601500, 602700, 603900, 603600, 604000, 604700},
     tea,
     "十一点以后别叫我。"},
    {"石头剪刀", boy, 9, "goblin", 0, {602000, 603500, 604200, 604100, 604800, 604500}},
    {"云朵面包", girl, 7, "fairy", 25, {602900, 602800, 604300, 603600, 604000, 604100}, {}, "刚学会摆阵。"},
    {"第一次当守将",
     boy,
     5,
     "barbarian",
     0,
     {602000, 603500, 603600, 604100, 604300, 604000},
     {},
     "请多关照！"},
    {"路过的风", girl, 3, "dove", 6 * day, {601900, 602800, 603600, 604000, 604100, 604300}},
    {"新来的小七",
     girl,
     2,
     "fox",
     0,
     {602300, 602900, 603600, 604100, 604300, 604000},
     {},
     "在找一起玩的人。"},
};

// Gives a sample player ornaments. Players of higher levels wear more.
void Adorn(Player& player) {
    // These are the keys of ornament_map, so a player wears at most one ornament of each kind.
    constexpr int32_t name = 2, frame = 5, bubble = 8, title = 11;  // kinds
    const S2C_UserInfo& character = player.character;
    auto& worn = player.ornaments.ornament_map;
    // As 5 and 12 have no common divisor, twelve players in a row get twelve different frames:
    // 90001 gets 400501 + 5, 90002 gets 400501 + 10.
    worn[frame] = 400501 + player.id * 5 % 12;
    worn[title] = character.level >= 30 ? 401102 : 401101;
    if (character.level >= 40) worn[name] = 400201 + player.id % 3;
    if (character.gender == girl) worn[bubble] = 400801 + player.id % 2;
}

Player Draw(int32_t id, const Sketch& sketch) {
    Player player{.id = id};
    player.character.session_id = id;
    player.character.name = sketch.name;
    player.character.gender = sketch.gender;
    player.character.level = sketch.level;
    player.character.image = {.image_type = 1, .imageurl = "avatar/" + std::string(sketch.avatar)};
    player.character.introduction = sketch.introduction;
    player.character.is_init_finish = true;
    // The skin has the same id as the hero.
    player.character.show_hero_id = player.character.show_skin_id = sketch.heroes[0];
    Adorn(player);
    // Falls by 2 from hero to hero but never below 1 in the package: a player of level 58 has
    // heroes of 58, 56, 54, 52, 50 and 48, one of level 5 has 5, 3, 1, 1, 1 and 1.
    int32_t level = sketch.level;
    for (const int32_t hero : sketch.heroes) {
        const S2C_ItemReward reward{.id = hero, .count = 1};
        Players::Give(player, {}, {&reward, 1});
        // Comes after Give, so this level stands whatever Give has entered.
        player.heroes.gve_card_package[hero].level = std::max(level, 1);
        level -= 2;  // players don't raise all of them alike
    }
    return player;
}

}  // namespace

std::span<const Person> People() {
    // Built by the first call and never changed afterwards, so spans and pointers into it stay
    // valid until the program ends. C++ makes other threads wait while the first one builds it.
    static const std::vector<Person> people = [] {
        std::vector<Person> people;
        int32_t id = first_sample_id;
        for (const Sketch& sketch : sketches)
            people.push_back({Draw(id++, sketch), sketch.minutes_away, std::string(sketch.guild)});
        return people;
    }();
    return people;
}

const Person* FindPerson(int32_t id) {
    const std::span<const Person> all = People();
    const auto person = std::ranges::find(all, id, [](const Person& one) { return one.player.id; });
    // The sample guilds are asked last, and their null for an unknown id is passed on.
    return person == all.end() ? FindGuildPerson(id) : &*person;
}

std::vector<int32_t> Everybody(const Players& players) {
    std::vector<int32_t> ids = players.Ids();
    // The ids come from Ids just before, so Find is used here without a check for a missing
    // player.
    std::erase_if(ids, [&](int32_t id) { return !players.Find(id)->character.is_init_finish; });
    // Sample players follow the real ones, in the order of the table.
    for (const Person& person : People()) ids.push_back(person.player.id);
    return ids;
}

}  // namespace game
