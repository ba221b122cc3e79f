#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>

#include "base/singleton.h"
#include "battle/combat/soldiers/behaviour_trees.h"
#include "battle/combat/soldiers/cache_bucket.h"
#include "battle/combat/soldiers/soldier_system.h"

namespace game {

// How often a player's boss still charges others and sends them to the other side.
struct PVPChargeData {
    tolvi::Cell<int32_t> charge_smid = 0;
    tolvi::Cell<int32_t> charge_max = 0;
    tolvi::Cell<int32_t> cur_charge_num = 0;
    bool has_portal = false;  // open, for all to see
};

// The enemies of the modes in which two sides fight. What each does is data: a behaviour tree, and one for
// each of its skills, which it follows once in every frame.
class PVPSoldierSystem : public SoldierSystem, public tolvi::WorldSingleton<PVPSoldierSystem> {
  public:
    tolvi::ConcurrentRefDictionary<int32_t, PVPSoliderData> soldier_data_list;
    tolvi::ConcurrentRefDictionary<int32_t, PVPChargeData> charge_data;  // by session id

    void Init(const BattleStart& start);
    void Clear();
    void AddTo(StateDigest& digest) const;

    SoliderData* FindData(int32_t smid) const override { return soldier_data_list.TryGetRefValue(smid); }
    void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) override;
    int32_t MakeOfWave(const EnemySpawn& spawn) override;
    // Triggers make no enemies here.
    int32_t SummonEnemyNode(int32_t, const std::string&, int32_t, engine::Fixed, bool, const engine::BigInt&,
                            const std::string&) override {
        return -1;
    }

    // For the behaviours.
    using SoldierSystem::Die;
    using SoldierSystem::Walk;
    const BehaviourTrees& trees() const { return trees_; }
    int32_t most_skills() const { return most_skills_; }
    std::span<int32_t> GetBTreeBucket(int32_t bucket_id) { return buckets_->GetBucket(bucket_id); }
    GameMode game_mode() const { return start_.game_mode; }
    // Escorts of another one appear in front of it, one behind the other.
    void MakePvpSummon(int32_t summon_config_id, int32_t count, EnemySpawn spawn);
    // Exactly where the path says. Answers its id, or -1.
    int32_t MakePvpChargeSummon(int32_t summon_config_id, const EnemySpawn& spawn);

  private:
    void CreateBucket();
    void HurtSoldierCount(int32_t bucket_id);

    void ForgetData(const EnemyConfigComponent* config, int32_t smid) override;
    void Act(const Soldier& soldier) override;
    void OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) override;
    int32_t MakeOnTheWay(const EnemySpawn& spawn) override;
    engine::Fixed StepAhead() const override { return engine::Fixed::Of("1.5"); }

    void FinalBossDead(bool is_blue);
    // Angels and demons: tells when a side has got rid of all enemies.
    void CountInRound(bool is_blue);

    BehaviourTrees trees_;
    int32_t most_skills_ = 0;  // of one enemy of the level
    std::optional<CacheBucket<int32_t>> buckets_;
    int32_t pvp_blue_boss_dead_count_ = 0, pvp_red_boss_dead_count_ = 0;
    int32_t gone_in_round_[2] = {0, 0};  // of red and blue
};

}  // namespace game
