/*
 * Builds the lookups for annals: the skins of their heroes, and the states grouped by hero.
 */
#include "config/managers/lobby/annal_config_manager.h"

namespace game {

void AnnalIndex::InitData(const AnnalConfigVO& table) {
    for (const auto& [id, hero] : table.annal_hero) {
        skins.Add(hero.skin_id);
    }
    states = GroupBy(table.annal_state, &AnnalState::hero_config_id);
}

}  // namespace game

INSTANCE(game::AnnalConfigManager)
