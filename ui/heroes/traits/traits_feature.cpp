#include "app/feature.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<HeroInfoSkillFetterDetailUI>("mainui/hero_trait_detail", "heroInfoSkillFetterDetailUIRoot"),
    HallScreen<HeroInfoLevelSkillDetail>("mainui/hero_quality_detail", "heroInfoLevelSkillDetailRoot"),
};

}  // namespace

namespace features {
extern const Feature traits{.screens = screens};
}

}  // namespace game
