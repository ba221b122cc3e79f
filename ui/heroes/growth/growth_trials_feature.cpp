// For --screen: a hero who has just grown, and where to get what he needs for it.
#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/store.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/growth/hero_growth_result_ui.h"

namespace game {

namespace {

void ShowBreak(HeroGrowthResultUI& result) {
    Store<HeroCollection>().gve_card_package[601900].level = 15;
    result.OpenBreak(601900);
}
void ShowSources(HeroGetItemTipsUI& tips) {
    tips.Open(ItemAnyInfo::OfItem(HeroStep::experience_item, 100));
}

constexpr TrialRow trials[] = {
    Trial<HeroGrowthResultUI, ShowBreak>("test/hero_break"),
    Trial<HeroGetItemTipsUI, ShowSources>("test/hero_sources"),
};

}  // namespace

namespace features {
extern const Feature growth_trials{.trials = trials};
}

}  // namespace game
