#include <algorithm>

#include "app/feature.h"
#include "app/scripts/script_call.h"
#include "app/scripts/script_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_growth_config_managers.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/detail/script_pages.h"

namespace game {

namespace {

// The screens of the scripts for each page; heroes of the best colour have another one.
struct ScriptPage {
    int32_t page, screen, screen_of_best;
};
constexpr ScriptPage pages[] = {{HeroPages::equipment, 6, 17}, {HeroPages::accessories, 10, 18}};

bool HasEquipmentPage(int32_t) {
    return ScriptPages::Draw(HeroPages::equipment);
}
// Whether the player can pay for the next level of a part. Some parts have no levels.
bool CanRaiseEquipment(int32_t skin) {
    const HeroEquipPartConfigManager& config = HeroEquipPartConfigManager::Instance();
    const Backpack& owned = Store<Backpack>();
    const int32_t hero = HeroUtils::GetHeroOriginalId(skin);
    bool can_raise = false;
    for (const PetEquipPosVO& part : PetConfigManager::Instance().GetEquipPosList()) {
        if (part.id == 2 || (part.id >= 11 && part.id <= 14) || can_raise) continue;
        const int32_t level = Store<PetCollection>().GetHeroEquipPartLevel(hero, part.id);
        const HeroEquipPartLevelUpVO* next =
            level < config.GetMaxLevel() ? config.GetLevelUpVO(level + 1) : nullptr;
        can_raise =
            next && owned.CurrentResIsEnough(next->cost_resource) && owned.ItemIsEnough(next->cost_item);
    }
    return can_raise;
}
constexpr HeroPageRow equipment{.page = HeroPages::equipment,
                                .button = "equip_button",
                                .name = "HERO_PAGE_EQUIPMENT",
                                .is_there = HasEquipmentPage,
                                .is_marked = CanRaiseEquipment};
constexpr EventRow events[] = {HeroPageOf<equipment>()};

}  // namespace

namespace features {
extern const Feature script_pages{.events = events};
}

bool ScriptPages::Draw(int32_t page) {
    const auto* const row = std::ranges::find(pages, page, &ScriptPage::page);
    return row != std::end(pages) && Serves(engine::Concat(row->screen)) &&
           Serves(engine::Concat(row->screen_of_best));
}

void ScriptPages::Show(int32_t page, int32_t skin) {
    constexpr int32_t best = 3;
    for (const ScriptPage& row : pages) {
        if (row.page == page) continue;
        for (const int32_t screen : {row.screen, row.screen_of_best})
            EVENT_DEFINE::YVK_CLOSE_UI.Raise(screen);
    }
    for (const ScriptPage& row : pages) {
        if (row.page != page) continue;
        const int32_t colour = HeroUtils::ColourOf(skin);
        EVENT_DEFINE::YVK_OPEN_UI.Raise(colour == best ? row.screen_of_best : row.screen, skin);
    }
}

}  // namespace game
