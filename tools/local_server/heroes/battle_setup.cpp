#include "tools/local_server/heroes/battle_setup.h"

#include "tools/local_server/battles/fought_battles.h"

namespace game {

BattleSetup BattleSetup::Of(const Asked& asked, GameMode) {
    BattleSetup setup{.formulas = FormulasOf(asked), .formations = FormationsOf(asked)};
    for (const auto& [id, hero] : asked.Self().heroes.gve_card_package) {
        setup.heroes.push_back({id, hero.level, hero.quality});
        setup.total_quality += hero.quality;
    }
    return setup;
}

}  // namespace game
