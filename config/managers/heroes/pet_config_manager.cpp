/*
 * Works out the pet answers that take a scan: a lowest level, a last place, a highest star and the
 * part that holds a position.
 */
#include "config/managers/heroes/pet_config_manager.h"

#include <algorithm>

namespace game {

int32_t PetConfigManager::GetPetMinLevelBySkillLevel(int32_t skill_level) const {
    int32_t lowest = -1;
    for (const PetExpVO* step : AllWhere(Data().pet_exp, &PetExpVO::skill_level, skill_level)) {
        // -1 means that no row was seen yet. Levels 20, 10 and 15 leave 10, whatever order they
        // come in.
        if (lowest == -1 || step->level < lowest) lowest = step->level;
    }
    return lowest;
}

int32_t PetConfigManager::GetPetRunePropertyIndex(int32_t buff_id) const {
    const std::vector<int32_t>& runes = Data().trigger_rune;
    const auto found = std::find(runes.rbegin(), runes.rend(), buff_id);
    // With four runes and the last match at index 2, rend() - found is 3 and the answer 2. Without
    // a match found equals rend(), and 0 - 1 gives -1.
    return static_cast<int32_t>(runes.rend() - found) - 1;
}

int32_t PetConfigManager::GetPetAccessoriesMaxLevel(int32_t id) const {
    // Remains the answer for an id that has no rows.
    int32_t highest = 0;
    for (const PetAccessoriesLevel* level : GetPetAccessoriesLevelList(id)) {
        highest = std::max(highest, level->star);
    }
    return highest;
}

int32_t PetConfigManager::GetSuitType(int32_t position) const {
    const PartPosInfoVO* part = FirstWhere(
        Data().part_pos_info, [&](const PartPosInfoVO& row) { return Has(row.pos_arr, position); });
    return FieldOr(part, &PartPosInfoVO::type, -1);
}

}  // namespace game

INSTANCE(game::PetConfigManager)
