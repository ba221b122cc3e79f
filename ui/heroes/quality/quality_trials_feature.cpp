// For --screen: the quick way to a better quality.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "ui/heroes/quality/hero_quick_quality_up_ui.h"

namespace game {

namespace {

constexpr int32_t sorceress = 601900;

void ShowQuality(HeroQuickQualityUpUI& window) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 3;
    window.Open(sorceress);
}
void ShowHeroes(HeroQuickQualityUpUI& window) {
    Store<HeroCollection>().all_hero_list = Store<HeroCollection>().GetGve_Card_PackageList();
    window.Open(HeroQuickQualityUpUI::nobody);
    window.addHeroUI->Open(HeroQuickQualityUpUI::nobody);
}

constexpr TrialRow trials[] = {
    Trial<HeroQuickQualityUpUI, ShowQuality>("test/quick_quality"),
    Trial<HeroQuickQualityUpUI, ShowHeroes>("test/quick_quality_heroes"),
};

}  // namespace

namespace features {
extern const Feature quality_trials{.trials = trials};
}

}  // namespace game
