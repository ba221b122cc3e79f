#include "battle/combat/soldiers/enemy_deaths.h"

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/loop/battle_events.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

void AttackerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type) {
    const bool is_last_boss = enemy.enemy_type() == EnemyType::FINAL_BOSS_1 && soldiers.IsLastBoss();
    if (dead_type == GVESoldierSystem::SOLDIER_DEAD_TYPE_PATHEND) {
        EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(is_last_boss, enemy.attack);
    } else if (is_last_boss) {
        soldiers.Win();
    }
}

namespace {

void LeaveThings(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy) {
    const ECSDataManager& units = ECSDataManager::Instance();
    switch (enemy.enemy_type()) {
        case EnemyType::GOLD_BOSS:
            if (const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(enemy.smid)) {
                soldiers.gold_bosses.OnBossDead(enemy, *health);
            }
            return;
        case EnemyType::WAVE_BOSS:
            if (const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(enemy.smid)) {
                InGameShopManager::DropEquipsByBoss(
                    enemy.owner_smid, {enemy.config->drop_args, enemy.init_frame}, transform->Position);
            }
            return;
        default:
            return;
    }
}

}  // namespace

void WandererDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    LeaveThings(soldiers, enemy);
    if (enemy.enemy_type() == EnemyType::FINAL_BOSS_1 && soldiers.IsLastBoss()) soldiers.Win();
}

void ScorerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    LeaveThings(soldiers, enemy);
    const int32_t type = enemy.enemy_type();
    const bool is_final = type == EnemyType::FINAL_BOSS_1 || type == EnemyType::FINAL_BOSS_2;
    if (is_final && soldiers.IsLastBoss()) soldiers.BeginScoring();
}

void WorldBossDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    if (enemy.enemy_type() == EnemyType::FINAL_DAMAGE_ENEMY && soldiers.IsLastBoss()) soldiers.Win();
}

}  // namespace game
