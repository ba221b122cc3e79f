#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "base/singleton.h"
#include "battle/combat/soldiers/soldier_system.h"

namespace game {

struct BesiegerData : GVESoliderData {
    bool is_at_city = false;  // it strikes the city, not somebody in its way
};

// The enemies of the modes in which a city is besieged: they walk up to it and strike it again and again.
// Heroes can slow them, but not stun them. Whoever dies has left before the next one acts, for good.
class SiegeSoldierSystem : public SoldierSystem {
  public:
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    SoliderData* FindData(int32_t smid) const override { return besiegers_.TryGetRefValue(smid); }
    std::optional<SoliderData::State> StateOf(const SoliderData& soldier) const override {
        return static_cast<const BesiegerData&>(soldier).state;
    }

  protected:
    SiegeSoldierSystem() = default;

    void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) override;

    virtual bool CanAttackCity(const Soldier& soldier) const = 0;
    // Whether it would still hit in this frame what it began to strike.
    virtual bool StillReachesCity(const Soldier&) const { return true; }
    // Where the damage of the city is shown.
    virtual engine::FixedVec3 PlaceOfHit(const Soldier& soldier) const = 0;
    virtual void Step(const Soldier& soldier) const = 0;

  private:
    void SetState(BesiegerData& soldier, SoliderData::State next_state, bool is_force);
    void StrikeCity(const Soldier& soldier) const;

    void ForgetData(const EnemyConfigComponent*, int32_t smid) override { besiegers_.TryRemove(smid); }
    std::optional<int32_t> DeathOf(const Soldier& soldier) const override;
    void UpdateStatus(SoliderData& soldier, const EnemyConfigComponent& config) const override;
    void Act(const Soldier& soldier) override;
    void ShowDeath(const EnemyConfigComponent& config, engine::FixedVec3 place,
                   int32_t dead_type) const override;

    tolvi::ConcurrentRefDictionary<int32_t, BesiegerData> besiegers_;
};

// Win or die: they come straight from all sides. Those who are left when the last final boss falls go on for
// points.
class BSYZSoldierSystem : public SiegeSoldierSystem, public tolvi::WorldSingleton<BSYZSoldierSystem> {
  public:
    static constexpr int32_t way_to_city = 30;  // map units, from the side of the field

    void Init(const BattleStart& start) { SoldierSystem::Init(start); }
    void Clear();
    void AddTo(StateDigest& digest) const;

    void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) override;
    int32_t MakeOfWave(const EnemySpawn& spawn) override;
    // Triggers make no enemies here.
    int32_t SummonEnemyNode(int32_t, const std::string&, int32_t, engine::Fixed, bool, const engine::BigInt&,
                            const std::string&) override {
        return -1;
    }

  private:
    bool CanAttackCity(const Soldier& soldier) const override;
    engine::FixedVec3 PlaceOfHit(const Soldier& soldier) const override;
    void Step(const Soldier& soldier) const override;
    void OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) override;
    int32_t MakeOnTheWay(const EnemySpawn&) override { return -1; }

    int32_t final_boss_dead_count_ = 0;
};

// The player's own monsters, each on the path of its door. They strike one city after the other, and who
// comes through to the end of the path hurts it, too.
class JSKPSoldierSystem : public SiegeSoldierSystem, public tolvi::WorldSingleton<JSKPSoldierSystem> {
  public:
    void Init(const BattleStart& start) { SoldierSystem::Init(start); }

    void AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) override;
    int32_t MakeOfWave(const EnemySpawn& spawn) override;

  private:
    bool CanAttackCity(const Soldier& soldier) const override;
    bool StillReachesCity(const Soldier& soldier) const override { return CanAttackCity(soldier); }
    engine::FixedVec3 PlaceOfHit(const Soldier& soldier) const override;
    void Step(const Soldier& soldier) const override;
    void OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) override;
    int32_t MakeOnTheWay(const EnemySpawn& spawn) override;
};

}  // namespace game
