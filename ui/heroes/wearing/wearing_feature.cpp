#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "ui/heroes/wearing/hero_rune_wearing_ui.h"
#include "ui/heroes/wearing/hero_strengthen_ui.h"
#include "ui/heroes/wearing/hero_wing_ui.h"

namespace game {

namespace {

// The page opens together with the first place.
bool HasAccessories(int32_t) {
    return HeroAccessoriesSlotItem::IsOpen(0);
}
bool CanWearMore(int32_t skin) {
    return Store<HeroCollection>().HasGveHero(skin) && HeroAccessoriesUI::IsShowRedDot(skin);
}
constexpr HeroPageRow accessories{.page = HeroPages::accessories,
                                  .button = "accessories_button",
                                  .name = "HERO_PAGE_ACCESSORIES",
                                  .view = &engine::WidgetClass::Of<HeroStrengthenUI>,
                                  .is_there = HasAccessories,
                                  .is_marked = CanWearMore};
// Runes open at the level that opens their first place.
std::string_view WhyRunesAreClosed() {
    static std::string why;  // until somebody asks again
    const int32_t level = HeroRuneWearingUI::LevelThatOpens(1);
    const bool is_open = Store<UserCurrentDBVO>().level >= level;
    why = is_open ? "" : TextOf("SYSTEM_TIPS_999", {std::to_string(level)});
    return why;
}
constexpr HeroPageRow runes{.page = HeroPages::runes,
                            .button = "rune_button",
                            .name = "HERO_PAGE_RUNES",
                            .view = &engine::WidgetClass::Of<HeroRuneWearingUI>,
                            .why_closed = WhyRunesAreClosed};
constexpr EventRow events[] = {HeroPageOf<accessories>(), HeroPageOf<runes>()};

constexpr HallScreenRow screens[] = {
    HallScreen<HeroWingUI>("mainui/hero_wings", "heroWingUIRoot"),
    HallScreen<PrepareForWarPetEquipBuffInfoUI>("mainui/pet_equip_bonus", "petEquipBuffInfoUIRoot"),
};

}  // namespace

namespace features {
extern const Feature wearing{.screens = screens, .events = events};
}

}  // namespace game
