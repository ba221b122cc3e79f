#include "app/feature.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"
#include "ui/heroes/team_fetters.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<HeroSkillAndFetterTipsUI>("mainui/hero_skill_tips", "skillAndFetterTipsUIRoot"),
    HallScreen<BanPoolHeroInfoUI>("mainui/hero_bonds", "banPoolHeroInfoUIRoot"),
};

}  // namespace

namespace features {
extern const Feature heroes{.screens = screens};
}

}  // namespace game
