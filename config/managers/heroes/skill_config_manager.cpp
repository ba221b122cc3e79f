/*
 * Builds the way from a skill's number back to its string id. An int_id of -1 means that the skill
 * has no number, so it gets no entry.
 */
#include "config/managers/heroes/skill_config_manager.h"

namespace game {

void SkillIndex::InitData(const SkillConfigVO& table) {
    for (const auto& [id, skill] : table.skill_map) {
        if (skill.int_id != -1) AddOnce(skill_int_id_map, skill.int_id, id);
    }
}

}  // namespace game

INSTANCE(game::SkillConfigManager)
