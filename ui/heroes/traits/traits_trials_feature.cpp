// For --screen: what a bond and a quality do for a hero.
#include "app/feature.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"

namespace game {

namespace {

constexpr int32_t sorceress = 601900;

void ShowBond(HeroInfoSkillFetterDetailUI& window) {
    window.Open(sorceress, false, "starlight");
}
void ShowQuality(HeroInfoLevelSkillDetail& window) {
    window.Open(600100, 3, 2);
}

constexpr TrialRow trials[] = {
    Trial<HeroInfoSkillFetterDetailUI, ShowBond>("test/hero_traits"),
    Trial<HeroInfoLevelSkillDetail, ShowQuality>("test/hero_quality_effect"),
};

}  // namespace

namespace features {
extern const Feature traits_trials{.trials = trials};
}

}  // namespace game
