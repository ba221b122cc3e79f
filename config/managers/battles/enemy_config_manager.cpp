/*
 * Turns the summon rows of the enemy table into soldier data once, when the table is set up, so
 * that lookups by summon id find it ready.
 */
#include "config/managers/battles/enemy_config_manager.h"

namespace game {

void EnemyIndex::InitData(const EnemyConfigVO& table) {
    for (const auto& [id, actor] : table.summon_info) {
        // The id is stored in the value too, since a copied soldier no longer has its key. Both
        // flags test for one exact number: attack_mode 0 is near attack and resist_enemy 1
        // resists, so a 2 in either gives false.
        sumon_soldier_config_data_list[id] = {
            .summon_config_id = id,
            .attack_speed = actor.attack_speed,
            .attack_range = actor.attack_range,
            .skill_id = actor.skill_id,
            .is_near_attack_mode = actor.attack_mode == 0,
            .move_speed = actor.move_speed,
            .size = actor.size,
            .life_time = actor.life_time,
            .bullet_id = actor.bullet_id,
            .bullet_offset_y = actor.bullet_offset_y,
            .attack_hit_sfx = actor.attack_hit_sfx,
            .is_resist_enemy = actor.resist_enemy == 1,
            .behavior_id = actor.behavior_id,
            .hp = actor.hp,
            .critical_rate = actor.critical_rate,
        };
    }
}

}  // namespace game

INSTANCE(game::EnemyConfigManager)
