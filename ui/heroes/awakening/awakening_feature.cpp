#include "app/feature.h"
#include "ui/heroes/awakening/hero_awaken_ui.h"
#include "ui/heroes/hero_events.h"

namespace game {

namespace {

constexpr EventRow events[] = {
    When<EVENT_DEFINE::HERO_AWAKE_ATTR, HeroAwakeAttrTipsUI::Tell>(),
    When<EVENT_DEFINE::HERO_AWAKE_RESULT, HeroAwakeResultUI::Tell>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<HeroAwakeAttrTipsUI>("mainui/hero_awake_attr", "heroAwakeAttrTipsUIRoot"),
    HallScreen<HeroAwakeResultUI>("mainui/hero_awake_result", "heroAwakeResultUIRoot"),
};

}  // namespace

namespace features {
extern const Feature awakening{.screens = screens, .events = events};
}

}  // namespace game
