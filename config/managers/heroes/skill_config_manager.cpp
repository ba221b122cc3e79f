#include "config/managers/heroes/skill_config_manager.h"

namespace game {

void SkillIndex::Build(const SkillConfigVO& table) {
    ForEachRow(table.skill_map, [&](const std::string& id, const SkillConfigDataVO& skill) {
        if (skill.int_id != -1) AddOnce(skill_int_id_map, skill.int_id, id);
    });
}

}  // namespace game

INSTANCE(game::SkillConfigManager)
