#include "battle/combat/soldiers/enemy_deaths.h"

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/in_game_shop_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

void AttackerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type) {
    const bool is_last_boss = enemy.enemy_type() == EnemyType::FINAL_BOSS_1 && soldiers.IsLastBoss();
    if (dead_type == GVESoldierSystem::SOLDIER_DEAD_TYPE_PATHEND) {
        battle_events::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(is_last_boss, enemy.attack);
    } else if (is_last_boss) {
        soldiers.Win();
    }
}

void WandererDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    const ECSDataManager& units = ECSDataManager::Instance();
    switch (enemy.enemy_type()) {
        case EnemyType::GOLD_BOSS:
            if (const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(enemy.smid)) {
                soldiers.gold_bosses.OnBossDead(enemy, *health);
            }
            return;
        case EnemyType::WAVE_BOSS:
            if (const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(enemy.smid)) {
                InGameShopManager::Instance().DropEquipsByBoss(
                    enemy.owner_smid, {enemy.config->drop_args, enemy.init_frame}, transform->Position);
            }
            return;
        case EnemyType::FINAL_BOSS_1:
            if (soldiers.IsLastBoss()) soldiers.Win();
            return;
        default:
            return;
    }
}

void WorldBossDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    if (enemy.enemy_type() == EnemyType::FINAL_DAMAGE_ENEMY && soldiers.IsLastBoss()) soldiers.Win();
}

}  // namespace game
