#include "battle/combat/soldiers/enemy_deaths.h"

#include <algorithm>
#include <iterator>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/kill_rewards.h"
#include "battle/loop/battle_events.h"
#include "battle/raid/raid_events.h"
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
                soldiers.gold_bosses.GoodBossDead(enemy, *health);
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
    if (enemy.enemy_type() == EnemyType::FINAL_BOSS_1 && soldiers.IsLastBoss()) soldiers.BeginScoring();
}

void TeamScorerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type) {
    if (enemy.enemy_type() == EnemyType::FINAL_BOSS_2 && soldiers.IsLastBoss()) soldiers.BeginScoring();
    ScorerDead(soldiers, enemy, dead_type);
}

void IntruderDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type) {
    constexpr EnemyType::TYPE paying[] = {EnemyType::NORMAL, EnemyType::EQUIT_CHARGING_BOSS,
                                          EnemyType::EQUIT_BOSS, EnemyType::SMELT_EQUIP_BOSS,
                                          EnemyType::WAVE_BOSS};
    const int32_t type = enemy.enemy_type();
    const bool has_arrived = dead_type == GVESoldierSystem::SOLDIER_DEAD_TYPE_PATHEND;
    if (!has_arrived) return ScorerDead(soldiers, enemy, dead_type);
    if (type == EnemyType::FINAL_DAMAGE_ENEMY) return;
    if (std::find(std::begin(paying), std::end(paying), type) != std::end(paying)) {
        const UnitTransform* transform =
            ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemy.smid);
        InGameShopManager::EnemyDead({.attacker_session_id = enemy.owner_smid,
                                      .enemy_owner_session_id = enemy.owner_smid,
                                      .enemy_smid = enemy.smid,
                                      .enemy_config_id = enemy.config->config_id,
                                      .enemy_type = type,
                                      .is_clone_enemy = enemy.is_clone_enemy(),
                                      .coin = enemy.coin,
                                      .soul = enemy.soul,
                                      .pos = transform ? transform->Position.Get() : engine::FixedVec3()});
    }
    if (type != EnemyType::GOLD_BOSS) {
        EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(true, enemy.attack);
    }
    LeaveThings(soldiers, enemy);
}

void RaiderDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type) {
    const int32_t type = enemy.enemy_type();
    if (dead_type == GVESoldierSystem::SOLDIER_DEAD_TYPE_PATHEND) {
        if (type == EnemyType::GOLD_BOSS) return LeaveThings(soldiers, enemy);
        // In a raid such a boss has no time to fall in: he shells pads while he lives.
        if (type == EnemyType::LIMITED_TIME_BOSS)
            EVENT_DEFINE::LIMITED_TIME_ENEMY_UPDATE.Raise(enemy.smid, -1, enemy.owner_smid);
        const bool is_last_boss = type == EnemyType::FINAL_BOSS_1 && soldiers.IsLastBoss();
        EVENT_DEFINE::PLAYER_UNDER_ATTACK_BY_ENEMY.Raise(is_last_boss, enemy.attack);
        EVENT_DEFINE::RAID_L4_P3_PLAYER_UNDER_ATTACK.Raise(enemy.owner_smid, is_last_boss, enemy.attack);
        return;
    }
    switch (type) {
        case EnemyType::WAVE_BOSS:
            return LeaveThings(soldiers, enemy);
        case EnemyType::FINAL_BOSS_1:
            if (soldiers.IsLastBoss()) soldiers.Win();
            return;
        case EnemyType::CANNON_READY_BOSS:
            return EVENT_DEFINE::KILL_CANNON_READY_BOSS.Raise(enemy.smid);
        case EnemyType::PHASE_3_BOSS_CLONE:
            return EVENT_DEFINE::RAID_CLONE_BOSS_DEAD.Raise(enemy.smid);
        default:
            return;
    }
}

void WorldBossDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t) {
    if (enemy.enemy_type() == EnemyType::FINAL_DAMAGE_ENEMY && soldiers.IsLastBoss()) soldiers.Win();
}

}  // namespace game
