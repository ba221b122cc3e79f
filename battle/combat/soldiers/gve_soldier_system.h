#pragma once

#include <cstdint>
#include <optional>

#include "base/singleton.h"
#include "battle/combat/soldiers/soldier_system.h"

namespace game {

// The enemies of all modes in which they walk along a path to the players' base: they fight what heroes have
// summoned, and go when they die or arrive.
class GVESoldierSystem : public SoldierSystem, public tolvi::WorldSingleton<GVESoldierSystem> {
  public:
    tolvi::ConcurrentRefDictionary<int32_t, GVESoliderData> soldier_data_list;

    void Init(const BattleStart& start) { SoldierSystem::Init(start); }
    void Clear();
    void AddTo(StateDigest& digest) const;

    SoliderData* FindData(int32_t smid) const override { return soldier_data_list.TryGetRefValue(smid); }
    std::optional<SoliderData::State> StateOf(const SoliderData& soldier) const override {
        return static_cast<const GVESoliderData&>(soldier).state;
    }
    void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) override;
    int32_t MakeOfWave(const EnemySpawn& spawn) override;

    void SetState(GVESoliderData& soldier, SoliderData::State next_state, bool is_force);

    // For the rules of the modes, when one more final boss has gone.
    bool IsLastBoss();
    void Win();
    // The others fall, too.
    void BeginScoring();

  private:
    void ForgetData(const EnemyConfigComponent*, int32_t smid) override { soldier_data_list.TryRemove(smid); }
    std::optional<int32_t> DeathOf(const Soldier& soldier) const override;
    void Act(const Soldier& unit) override;
    void OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) override;
    int32_t MakeOnTheWay(const EnemySpawn& spawn) override;

    int32_t final_boss_dead_count_ = 0;
};

}  // namespace game
