#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "ui/home/home_hero_info.h"

namespace game {

namespace {

// ---- to look at

// For --screen: a hero of somebody who has played for months.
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
constexpr TrialRow hero_trials[] = {
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::attributes>>("test/home_hero"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::quality>>("test/home_hero_quality"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::equipment>>("test/home_hero_equipment"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::accessories>>("test/home_hero_accessories"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::souls>>("test/home_hero_souls"),
    Trial<HomeHeroInfoUI, ShowHero<HomeHeroInfoUI::runes>>("test/home_hero_runes"),
};

}  // namespace

namespace features {
extern const Feature home_hero{.trials = hero_trials};
}

}  // namespace game
