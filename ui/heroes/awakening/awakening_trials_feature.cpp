// For --screen: a hero who awakens, before and after it.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "ui/heroes/awakening/hero_awaken_ui.h"

namespace game {

namespace {

constexpr int32_t sorceress = 601900;

void ShowAwakening(HeroAwakenUI& page) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 2;
    page.Open(sorceress);
}
void ShowBefore(HeroAwakeAttrTipsUI& tips) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 5;
    tips.Open(sorceress);
}
void ShowAfter(HeroAwakeResultUI& result) {
    Store<HeroCollection>().gve_card_package[sorceress].quality = 5;
    result.Open(sorceress);
}

constexpr TrialRow trials[] = {
    Trial<HeroAwakenUI, ShowAwakening>("test/hero_awakening"),
    Trial<HeroAwakeAttrTipsUI, ShowBefore>("test/hero_awake_attr"),
    Trial<HeroAwakeResultUI, ShowAfter>("test/hero_awake_result"),
};

}  // namespace

namespace features {
extern const Feature awakening_trials{.trials = trials};
}

}  // namespace game
