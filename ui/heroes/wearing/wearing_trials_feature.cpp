// For --screen: what a hero can wear.
#include "app/feature.h"
#include "app/stores/belongings/accessories.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "ui/heroes/wearing/hero_rune_wearing_ui.h"
#include "ui/heroes/wearing/hero_strengthen_ui.h"
#include "ui/heroes/wearing/hero_wing_ui.h"

namespace game {

namespace {

constexpr int32_t lion = 602000;

void ShowAccessories(HeroStrengthenUI& page) {
    Store<CampaignProgress>().gveLevelInfo.unlock_gve_level = {0b100};
    Accessories& owned = Store<Accessories>();
    owned.UpdateHeroAccesory(
        {.accessorys = {{1, 1900001, 2, 1}, {2, 1900001, 1, 1}, {3, 1900002, 1, 1}, {4, 1900004, 1, 1}},
         .wear_infos = {{.hero_id = lion, .site_wear_infos = {{0, 1}}},
                        {.hero_id = 601900, .site_wear_infos = {{0, 3}}}}});
    page.Open(lion);
}
void ShowRunes(HeroRuneWearingUI& page) {
    Store<UserCurrentDBVO>().level = 50;
    Store<Backpack>().UpdatePackageHeroRune({.rune_map = {{1, {.level = 2, .buffs = {2101}}},
                                                          {2, {.level = 2, .buffs = {2103}}},
                                                          {3, {.level = 3, .buffs = {2102, 2104}}},
                                                          {4, {.level = 2, .buffs = {2102}}}},
                                             .hero_rune_map = {{lion, {.site_map = {{1, 3}}}}}});
    page.Open(lion);
}
void ShowPetBonus(PrepareForWarPetEquipBuffInfoUI& pop) {
    pop.Open(1);
}
void ShowWings(HeroWingUI& window) {
    window.Open(601900);
}

constexpr TrialRow trials[] = {
    Trial<HeroWingUI, ShowWings>("test/hero_wings"),
    Trial<HeroStrengthenUI, ShowAccessories>("test/hero_accessories"),
    Trial<HeroRuneWearingUI, ShowRunes>("test/hero_runes"),
    Trial<PrepareForWarPetEquipBuffInfoUI, ShowPetBonus>("test/pet_bonus"),
};

}  // namespace

namespace features {
extern const Feature wearing_trials{.trials = trials};
}

}  // namespace game
