#include "tools/local_server/heroes/battle_setup.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"

namespace game {

BattleSetup BattleSetup::Of(const Asked& asked, GameMode) {
    BattleSetup setup{
        .souls = Souls::InBattle(asked), .formulas = FormulasOf(asked), .formations = FormationsOf(asked)};
    const Player self = asked.Self();
    const ServerTables& tables = asked.service.tables;
    for (const auto& [id, hero] : self.heroes.gve_card_package) {
        setup.heroes.push_back(
            {.id = id,
             .level = hero.level,
             .quality = hero.quality,
             .skin = hero.wear_skin_id > 0 ? hero.wear_skin_id : id,
             .accessories = WornAccessories::BuffsOf(tables, WornAccessories::Of(self.accessories, id)),
             .runes = WornRunes::BuffsOf(tables, self.runes, id)});
        setup.total_quality += hero.quality;
    }
    const auto& known = asked.service.tables.Get<HeroConfigVO>().hero;
    std::ranges::stable_sort(setup.heroes, std::greater(), [&](const Hero& hero) {
        return std::tuple(FieldOf(known.Find(hero.id), &HeroDataVO::colour), hero.quality, hero.level,
                          -hero.id);
    });
    return setup;
}

S2C_BattleHeroInfo BattleSetup::Hero::Info() const {
    return {.id = skin,
            .level = level,
            .quality = quality,
            .property_additions = accessories,
            .rune_property_additions = runes};
}

}  // namespace game
