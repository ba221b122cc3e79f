#include "app/feature.h"
#include "ui/heroes/quality/hero_quick_quality_up_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<HeroQuickQualityUpUI>("mainui/hero_quick_quality", "heroQuickQualityUpUIRoot"),
};

}  // namespace

namespace features {
extern const Feature quality{.screens = screens};
}

}  // namespace game
