/*
 * Runs the enemies of two-sided battles by behaviour trees. Each enemy has a record in
 * `soldier_data_list` and a bucket of integers as its trees' memory, found through the `bucket_id`
 * in its config. `AddRecord` takes the bucket, `Act` lends it to the tree for one turn and
 * `ForgetData` gives it back. `Init` has to run first, since it loads the trees and sizes the
 * buckets from them.
 */
#include "battle/combat/soldiers/pvp_soldier_system.h"

#include <algorithm>

#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/soldiers/soldier_behaviours.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_setting_manager.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"

namespace game {

void PVPSoldierSystem::Init(const BattleStart& start) {
    // Also drops the listener of an earlier battle, so that a second `Init` does not count each
    // hurt twice.
    Clear();
    SoldierSystem::Init(start);
    trees_ = BehaviourTrees(ParallelBehaviorConfigManager::Instance().manager_vo());
    // Needs `trees_`, whose largest sizes decide how long a bucket is.
    CreateBucket();
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance()) {
        for (const int32_t session_id : players->player_session_ids.GetReadOnlyArray()) {
            charge_data.TrySet(session_id, {});
        }
    }
    EVENT_DEFINE::HURT_SOLDIER_COUNT.Listen(engine::Bind<&PVPSoldierSystem::HurtSoldierCount>(this));
}

void PVPSoldierSystem::Clear() {
    EVENT_DEFINE::HURT_SOLDIER_COUNT.Ignore(engine::Bind<&PVPSoldierSystem::HurtSoldierCount>(this));
    SoldierSystem::Clear();
    soldier_data_list.Clear();
    charge_data.Clear();
    // Ends the memory of all enemies at once; bucket ids handed out earlier mean nothing
    // afterwards.
    buckets_.reset();
    pvp_blue_boss_dead_count_ = 0;
    pvp_red_boss_dead_count_ = 0;
    gone_in_round_[false] = gone_in_round_[true] = 0;
}

// Room for any enemy of the level, with the most demanding trees.
void PVPSoldierSystem::CreateBucket() {
    constexpr int32_t BUCKET_SIZE = 512;  // enemies, at first
    most_skills_ = BattleConfigManager::Instance().GetMostSkills();
    // The enemy's own tree and each of its skills get a share of this size, hence the + 1 below.
    // With 10 composite places, 6 blackboard places and 2 skills, a bucket holds 3 * 16 = 48
    // integers beyond the fixed ones.
    const int32_t of_tree = trees_.mem_composite_max() + trees_.blackboard_bucket_max_size();
    buckets_.emplace(BUCKET_SIZE, static_cast<int32_t>(SoldierMemory::count) + (most_skills_ + 1) * of_tree);
}

void PVPSoldierSystem::HurtSoldierCount(int32_t bucket_id) {
    // A negative id means no bucket, and the hurt is not counted.
    if (bucket_id >= 0) ++GetBTreeBucket(bucket_id)[SoldierMemory::blackboard_hurt_num];
}

void PVPSoldierSystem::AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) {
    // Written through the reference, because the config is where `Act` and `ForgetData` look for
    // the bucket.
    unit.bucket_id = buckets_->DequeueId();
    PVPSoliderData data{soldier};
    data.is_can_move = true;
    data.destory_time = -1;  // its tree may begin that time
    soldier_data_list.TrySet(unit.smid, data);
}

void PVPSoldierSystem::ForgetData(const EnemyConfigComponent* config, int32_t smid) {
    if (config) buckets_->RecycleId(config->bucket_id);
    soldier_data_list.TryRemove(smid);
}

void PVPSoldierSystem::Act(const Soldier& soldier) {
    // The cast holds because `FindData` and `AddRecord` use a list that stores only
    // `PVPSoliderData`.
    auto& data = static_cast<PVPSoliderData&>(soldier.data);
    // `is_begin_dizzy` still holds the value of the last turn, so the effect shows once per spell:
    // dizzy in turns 10 to 12, it shows in turn 10 only.
    if (data.is_dizzy && !data.is_begin_dizzy && BattleSettingManager::Instance().GetIsHasEffect()) {
        Show(EVENT_DEFINE::EFFECT_SOLDIER_DIZZY, data.smid, soldier.config.config->config_id);
    }
    // Kept outside the check above, so that this state does not depend on whether effects are
    // shown.
    data.is_begin_dizzy = data.is_dizzy;
    data.is_force_use_logic_pos = true;
    const BehaviourTrees::Tree* tree = trees_.GetBehaveTreeVO(soldier.config.behavior_id);
    if (!tree) return;
    // A bucket holds the fixed values, then the composite places of all trees, then their
    // blackboards. With 10 places per tree and 2 skills, the blackboards begin 30 after the fixed
    // values. This must agree with the size in `CreateBucket`.
    const size_t places = static_cast<size_t>(trees_.mem_composite_max() * (most_skills_ + 1));
    SoldierTurn turn{.soldiers = *this,
                     .data = data,
                     .config = soldier.config,
                     .health = soldier.health,
                     .transform = soldier.transform,
                     .memory = GetBTreeBucket(soldier.config.bucket_id),
                     .tree = tree,
                     .composite_id_offset = SoldierMemory::count,
                     .bb_bucket_offset = SoldierMemory::count + places};
    turn.Update(tree->node);
}

int32_t PVPSoldierSystem::MakeOfWave(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateRandomPVPEnemy(spawn);
}

int32_t PVPSoldierSystem::MakeOnTheWay(const EnemySpawn& spawn) {
    EnemySpawn made = spawn;
    // The place follows from the paths and `dist`; whatever `start_pos` the caller gave is
    // replaced.
    made.start_pos =
        Paths().GetMapPathPoint(Paths().GetCustomPathKey(spawn.once_path_id),
                                Paths().GetCustomPathKey(spawn.loop_path_id), spawn.is_loop_move, spawn.dist);
    return InstantiateEcsManager::Instance().InstantiatePVPEnemy(made);
}

void PVPSoldierSystem::MakePvpSummon(int32_t summon_config_id, int32_t count, EnemySpawn spawn) {
    const std::string& id = EnemyConfigManager::Instance().GetEnemyIdBySummonConfigId(summon_config_id);
    for (int32_t i = 0; i < count; ++i) {
        // The distance adds up over the loop in the local copy. From 10 with steps of 1.5, three
        // escorts stand at 11.5, 13 and 14.5, so even the first is ahead of the starting distance.
        spawn.dist += StepAhead();
        const int32_t smid = MakeBehindDoor(id, spawn);
        const UnitTransform* place = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
        // Without a transform there is no place for the effect; the loop still goes on to the next
        // escort.
        if (place && BattleSettingManager::Instance().GetIsHasEffect()) {
            Show(EVENT_DEFINE::BATTLE_SUMMON_PLAYER_EFFECT, "fx/enemy/boss_zhxg/boss_zhxg.prefab",
                 place->Position.Get());
        }
    }
}

int32_t PVPSoldierSystem::MakePvpChargeSummon(int32_t summon_config_id, const EnemySpawn& spawn) {
    return MakeBehindDoor(EnemyConfigManager::Instance().GetEnemyIdBySummonConfigId(summon_config_id), spawn);
}

void PVPSoldierSystem::AddTo(StateDigest& digest) const {
    SoldierSystem::AddTo(digest);
    digest.AddAll(pvp_blue_boss_dead_count_, pvp_red_boss_dead_count_);
    digest.AddList(gone_in_round_);
    for (const int32_t smid : GetAllSoilder()) {
        const EnemyConfigComponent* config =
            ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
        // The trees' memory is part of the state too, so each bucket is added whole, the hurt
        // count included.
        if (config) digest.AddList(buckets_->GetBucket(config->bucket_id));
    }
    for (const int32_t session_id : PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray()) {
        const PVPChargeData* charge = charge_data.TryGetRefValue(session_id);
        // `has_portal` stays out of the digest; only the three charge numbers count.
        if (charge) digest.AddAll(charge->charge_smid, charge->charge_max, charge->cur_charge_num);
    }
}

}  // namespace game

INSTANCE(game::PVPSoldierSystem)
