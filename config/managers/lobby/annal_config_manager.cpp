#include "config/managers/lobby/annal_config_manager.h"

namespace game {

void AnnalIndex::Build(const AnnalConfigVO& table) {
    ForEachRow(table.annal_hero, [&](const AnnalHero& hero) { skins.Add(hero.skin_id); });
    states = GroupBy(table.annal_state, &AnnalState::hero_config_id);
}

}  // namespace game

INSTANCE(game::AnnalConfigManager)
