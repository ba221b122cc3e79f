#pragma once

#include <cstdint>
#include <string>

#include "base/singleton.h"
#include "battle/combat/soldiers/gold_boss_rewards.h"
#include "battle/combat/soldiers/soldier_commonds.h"
#include "battle/combat/soldiers/soldier_system.h"

namespace game {

// The enemies of all modes in which they walk along a path to the players' base: they are slowed and stunned,
// fight what heroes have summoned, and go when they die or arrive.
class GVESoldierSystem : public SoldierSystem, public tolvi::WorldSingleton<GVESoldierSystem> {
  public:
    tolvi::ConcurrentRefDictionary<int32_t, GVESoliderData> soldier_data_list;
    SoldierCommonds commonds;

    void Init(const BattleStart& start);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    const MapPaths& Paths() const { return start_.map->paths; }
    // Population of the living enemies of a side, as of the last tick.
    int32_t AliveEnemyCount(bool is_blue) const { return is_blue ? blue_alive_ : red_alive_; }

    // Another enemy of the level, already on its way. Answers its id.
    int32_t SummonEnemyNode(int32_t owner_session_id, const std::string& config_id, int32_t door_index,
                            engine::Fixed dist, bool is_loop_move, const engine::BigInt& total_hp,
                            const std::string& effect_prefab_path);

    // They die in their next update.
    void KillAlllEnemy();
    // All on the side of a player who leaves, but for the final bosses.
    void PlayerQuitBattle(int32_t session_id);

    void SetState(GVESoliderData& soldier, SoliderData::State next_state, bool is_force);

    // For the rules of the modes, when one more final boss has gone.
    bool IsLastBoss();
    void Win();
    void BeginScoring();
    GoldBossRewards gold_bosses;

  private:
    void UpdateSoldier(int32_t smid);
    void UpdateStatus(int32_t smid, GVESoliderData& soldier, const EnemyConfigComponent& config);
    void Act(GVESoliderData& soldier, const EnemyConfigComponent& config, UnitTransform& transform);
    void Walk(GVESoliderData& soldier, const EnemyConfigComponent& config, UnitTransform& transform);
    void Die(GVESoliderData& soldier, const EnemyConfigComponent& config, int32_t dead_type);
    void RemoveDead();
    // Some come back where they fell, perhaps as another enemy.
    void AddToRevive(const GVESoliderData& soldier, const EnemyConfigComponent& config);
    void OnEnemyDead(int32_t smid, int32_t dead_type);

    tolvi::Cell<int32_t> blue_alive_ = 0, red_alive_ = 0;
    int32_t blue_counted_ = 0, red_counted_ = 0;  // in this tick
    int32_t final_boss_dead_count_ = 0;
};

}  // namespace game
