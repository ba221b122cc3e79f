/*
 * Lets summoned units lose health to the hits that were queued since the last update. The commands
 * come from the pool of AttackCommondSystem, and FrameUpdate has to give them back after use.
 */
#include "battle/combat/attack/enemy_attack_commond_system.h"

#include <algorithm>
#include <utility>

#include "battle/combat/attack/attack_commond_system.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

void EnemyAttackCommondSystem::Init() {
    Clear();
    init_finish_ = true;
}

void EnemyAttackCommondSystem::Clear() {
    init_finish_ = false;
    commond_queue_.clear();
}

void EnemyAttackCommondSystem::DoAttack(int32_t bucket_id) {
    if (init_finish_) commond_queue_.push_back(bucket_id);
}

// Nothing weakens these hits.
void EnemyAttackCommondSystem::FrameUpdate() {
    const ECSDataManager& units = ECSDataManager::Instance();
    // The queue is emptied before the loop, so a hit added meanwhile waits for the next update.
    for (const int32_t bucket_id : std::exchange(commond_queue_, {})) {
        const AttackCommond& hit = AttackCommondSystem::Instance().GetAttackCommond(bucket_id);
        SummonSoliderData* summon = units.summonSoliderDataDict.TryGetRefValue(hit.target_smid);
        // The target may be gone by now. Its hit then does nothing, but the command is still
        // returned.
        if (summon && units.summonSoliderConfigDataDict.ContainsKey(hit.target_smid)) {
            summon->hp = std::max<engine::BigInt>(0, summon->hp - hit.damage);
        }
        AttackCommondSystem::Instance().ReturnCommond(bucket_id);
    }
}

}  // namespace game

INSTANCE(game::EnemyAttackCommondSystem)
