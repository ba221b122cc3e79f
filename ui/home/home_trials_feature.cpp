// For --screen: homes, and a hero who stands in one.
#include "app/feature.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/trials/hear.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "ui/home/home_hero_info.h"
#include "ui/home/home_main_ui.h"

namespace game {

namespace {

S2C_OthersHomeHeroInfo ShownHero(int32_t id, int32_t quality) {
    return {.hero_info = {.hero_id = id, .level = 35, .quality = quality, .wear_skin_id = id}};
}
S2C_FriendVO Neighbour(int32_t id, const char* name, const char* face, int32_t state) {
    return {.pannel = {.session_id = id,
                       .name = name,
                       .image = {.image_type = 1, .imageurl = face},
                       .level = 40,
                       .guild_name = "名字也很长的公会",
                       .guild_icon = "guild/flag"},
            .state = state};
}
// The home of a player with many things on his shelves.
void ShowHome(HomeMainUI& home, int32_t player) {
    Store<Friends>().SetFriends({.friend_list = {Neighbour(90001, "孤城不夜", "avatar/djinn", 1),
                                                 Neighbour(90002, "一壶浊酒", "avatar/barbarian", 1),
                                                 Neighbour(90003, "小满未满", "avatar/deer", 2),
                                                 Neighbour(90005, "铁匠老周", "avatar/goblin", 0),
                                                 Neighbour(90007, "北境守夜人", "avatar/archer", 0)}});
    HeroCollection& heroes = Store<HeroCollection>();
    if (heroes.all_hero_list.empty()) heroes.all_hero_list = heroes.GetGve_Card_PackageList();
    const S2C_AccompanyOrnament title{.id = 401102, .type = 11, .expire_time = -1};
    Store<Backpack>().ornaments.push_back(title);
    Store<Backpack>().use_ornament_dict[title.type] = title;
    Store<FunctionOpening>().function_off.emplace();  // gods are there, and have places of their own
    home.Open({.session_id = player}, {.session_id = player});
    S2C_SimplePannel owner{.session_id = player,
                           .name = "晨星",
                           .image = {.image_type = 1, .imageurl = "avatar/fairy"},
                           .level = 27,
                           .guild_name = "名字也很长的公会",
                           .guild_icon = "guild/flag",
                           .like_count = 3582,
                           .achievement = 1940};
    owner.ornament_map[5] = {.id = 400502, .type = 5, .expire_time = -1};
    owner.rank_level_info.rank_level_info = {.rank_level = 5, .rank_star = 3};
    S2C_GetOthersHomeShowInfo shelves{
        .title_map = {{0, 401101}, {1, 401102}},
        .badge_map = {{0, 400401}, {1, 400402}},
        .unlock_info = {.soul_unlock_flag = true,
                        .accessory_unlock_flag = {{.value = true}},
                        .rune_unlock_flag = {{.value = true}}},
        .wing_map = {{0, {.wing_id = 2400001, .quality = 1}}, {1, {.wing_id = 2400003, .quality = 1}}}};
    int32_t slot = 0;
    for (const int32_t hero : {600100, 600200, 600300, 600400, 601700, 602800, 603600})
        shelves.hero_info_map[slot++] = ShownHero(hero, hero == 600100 ? 15 : 3);
    for (int32_t trophy = 1; trophy <= 5; ++trophy)
        shelves.honor_map[trophy - 1] = {.honor_id = trophy, .level = trophy % 3 + 1};
    home.CallLater(0.2f, [owner, shelves] {
        Hear(S2C_MESSAGE_TYPE::USER_SIMPLE_PANNEL, owner);
        Hear(S2C_MESSAGE_TYPE::HOME_GET_SHOW_INFO, shelves);
    });
}
template <HOME_SHOW_TYPE type>
void ShowOwnHome(HomeMainUI& home) {
    ShowHome(home, Store<UserCurrentDBVO>().session_id);
    home.showUI->Open(home.Player());
    home.CallLater(0.3f, [&home] { home.showUI->SetShowType(type); });
}
template <int32_t player>
void ShowOtherHome(HomeMainUI& home) {
    ShowHome(home, player);
}
// The list of things that could stand in a place.
template <HOME_SHOW_TYPE type>
void ShowChooser(HomeMainUI& home) {
    ShowOwnHome<type>(home);
    home.CallLater(0.4f, [&home] {
        home.showUI->ShowSet(0);
        S2C_HonorInfos honours;
        for (int32_t trophy = 1; trophy <= 7; ++trophy)
            honours.honors.push_back({.honor_id = trophy, .level = 2, .get_honor_time = {{1, 1}, {2, 1}}});
        if (type == HOME_SHOW_TYPE::ACHIEVEMENT) Hear(S2C_MESSAGE_TYPE::BATTLE_HONOR, honours);
    });
}
void ShowNeighbours(HomeMainUI& home) {
    ShowOwnHome<HOME_SHOW_TYPE::HERO>(home);
    home.vistUI->Open();
}

// A hero of somebody who has played for months.
template <HomeHeroInfoUI::Page page>
void ShowHero(HomeHeroInfoUI& view) {
    Store<HeroCollection>().all_hero_list = HeroConfigManager::Instance().GetHeroDict().Keys();
    constexpr int32_t priest = 602200;
    S2C_OthersHomeHeroInfo hero{
        .hero_info = {.hero_id = priest, .level = 49, .quality = 4, .wear_skin_id = priest},
        .hero_equip_map = {{1, {.id = 2000001}}, {2, {.id = 2000002}}, {3, {.id = 2000005}}},
        .accessory_infos = {{.site = 0, .config_id = 1900001, .star = 2},
                            {.site = 1, .config_id = 1900002, .star = 1}},
        .soul_info = {.slot_unlock = 0b11},
        .rune_infos = {{.site = 1, .level = 3, .buffs = {2101, 2104}}},
        .wing_info = {.wing_id = 2400002, .quality = 1},
        .hero_cell_level_map = {{1, 4}}};
    hero.soul_info.pos_map[0] = {.unlock = 0b111,
                                 .buffs = {{.id = 101, .val = 120'000, .score = 986},
                                           {.id = 102, .val = 96'000, .score = 1000},
                                           {.id = 103, .val = 72'000, .score = 640}}};
    view.Open(
        hero, 0,
        {.soul_unlock_flag = true, .accessory_unlock_flag = {{true}}, .rune_unlock_flag = {{true}, {true}}});
    view.ShowHeroPreview();
    view.SetPage(page);
}

using enum HOME_SHOW_TYPE;
constexpr TrialRow trials[] = {
    Trial<HomeMainUI, ShowOwnHome<HERO>>("test/home"),
    Trial<HomeMainUI, ShowOwnHome<ACHIEVEMENT>>("test/home_trophies"),
    Trial<HomeMainUI, ShowOwnHome<TITLE>>("test/home_titles"),
    Trial<HomeMainUI, ShowOwnHome<BADGE>>("test/home_badges"),
    Trial<HomeMainUI, ShowOwnHome<WING>>("test/home_wings"),
    Trial<HomeMainUI, ShowOtherHome<90004>>("test/other_home"),
    Trial<HomeMainUI, ShowOtherHome<90001>>("test/home_of_friend"),
    Trial<HomeMainUI, ShowChooser<HERO>>("test/home_heroes"),
    Trial<HomeMainUI, ShowChooser<ACHIEVEMENT>>("test/home_choose_trophy"),
    Trial<HomeMainUI, ShowChooser<TITLE>>("test/home_choose_title"),
    Trial<HomeMainUI, ShowNeighbours>("test/home_visits"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::attributes>>("test/home_hero"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::quality>>("test/home_hero_quality"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::equipment>>("test/home_hero_equipment"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::accessories>>("test/home_hero_accessories"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::souls>>("test/home_hero_souls"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::runes>>("test/home_hero_runes"),
};

}  // namespace

namespace features {
extern const Feature home_trials{.trials = trials};
}

}  // namespace game
