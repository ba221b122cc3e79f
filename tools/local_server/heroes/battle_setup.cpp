#include "tools/local_server/heroes/battle_setup.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/preparation/preparation.h"

namespace game {

BattleSetup BattleSetup::Of(const Asked& asked, GameMode mode) {
    BattleSetup setup{.formulas = FormulasOf(asked),
                      .formations = FormationsOf(asked),
                      .skill = SkillInUse(asked),
                      .pet = {.pet_id = PresetInUse(asked, mode, PRESET_TYPE::PET_SKIN)},
                      .map_skin = {.id = PresetInUse(asked, mode, PRESET_TYPE::MAP_SKIN)}};
    for (const auto& [id, hero] : asked.Self().heroes.gve_card_package) {
        setup.heroes.push_back({id, hero.level, hero.quality});
        setup.total_quality += hero.quality;
    }
    const auto& known = asked.service.tables.Get<HeroConfigVO>().hero;
    std::ranges::stable_sort(setup.heroes, std::greater(), [&](const Hero& hero) {
        return std::tuple(FieldOf(known.Find(hero.id), &HeroDataVO::colour), hero.quality, hero.level,
                          -hero.id);
    });
    return setup;
}

}  // namespace game
