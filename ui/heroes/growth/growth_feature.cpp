#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/store.h"
#include "ui/heroes/detail/hero_sources.h"
#include "ui/heroes/growth/growth_effects.h"
#include "ui/heroes/growth/hero_growth_result_ui.h"
#include "ui/heroes/growth/hero_info_attr.h"
#include "ui/heroes/growth/hero_level_up_ui.h"
#include "ui/heroes/hero_events.h"

namespace game {

namespace {

bool CanRiseALevel(int32_t skin) {
    const HeroCollection& heroes = Store<HeroCollection>();
    return heroes.IsLvUp(skin) || heroes.IsBreak(skin);
}
bool CanRiseAQuality(int32_t skin) {
    return Store<HeroCollection>().IsQualityUp(skin);
}

std::vector<int32_t> LevelCounts(int32_t skin) {
    std::vector<int32_t> counts = {HeroStep::experience_item};
    for (const ItemAnyInfo& item : HeroStep::ToBreak(skin).items) counts.push_back(item.item_id);
    return counts;
}

constexpr HeroPageRow levels{.page = HeroPages::attributes,
                             .button = "attr_button",
                             .name = "HERO_PAGE_GROWTH",
                             .view = &engine::WidgetClass::Of<HeroInfoAttr>,
                             .is_marked = CanRiseALevel,
                             .counts = LevelCounts};
constexpr HeroPageRow qualities{.page = HeroPages::quality,
                                .button = "level_up_button",
                                .name = "HERO_PAGE_QUALITY",
                                .view = &engine::WidgetClass::Of<HeroLevelUpUI>,
                                .is_marked = CanRiseAQuality};

constexpr EventRow events[] = {
    HeroPageOf<levels>(),
    HeroPageOf<qualities>(),
    When<EVENT_DEFINE::SHOW_GET_ITEM_TIPS, HeroGetItemTipsUI::Tell>(),
    When<EVENT_DEFINE::HERO_QUALITY_UP_RESULT, GrowthEffects::ShowQuality>(),
};
constexpr HallScreenRow screens[] = {
    HallScreen<HeroGrowthResultUI>("mainui/hero_growth_result", "levelBreakResultUIRoot"),
    HallScreen<HeroGetItemTipsUI>("mainui/hero_get_items", "heroGetItemTipsUIRoot"),
};

}  // namespace

namespace features {
extern const Feature growth{.screens = screens, .events = events};
}

}  // namespace game
