#pragma once

#include <cstdint>
#include <vector>

#include "base/concurrent_list.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "battle/units/unit_records.h"
#include "engine/core/pool.h"

namespace game {

class BasicHero;

// The fighters that heroes summon. They stay near the place where they came, share the enemies that their
// hero can reach, and leave when their time is up, when newer ones need their place, or with their hero.
class SummonSoliderSystem : public tolvi::WorldSingleton<SummonSoliderSystem> {
  public:
    // SummonSoliderData::state.
    static constexpr int32_t SEEK = 0;
    static constexpr int32_t MOVE = 1;
    static constexpr int32_t ATTACK = 2;
    static constexpr int32_t BIRTH = 4;

    void Init();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Once its records are there; it acts from the next tick on. Ignored outside a battle.
    void AddSummonSoilder(int32_t smid);
    // In the order in which they came. From any thread.
    tolvi::FixedArray<int32_t> GetSummonSolidList() const { return summon_solid_list_.GetReadOnlyArray(); }

  private:
    static constexpr int32_t BIRTH_INIT_FRAME = 30;

    // What is to be done at the beginning of the next tick.
    struct Commond {
        void (SummonSoliderSystem::*run)(const SummonSoliderConfigComponent& unit);
        int32_t smid;
    };
    struct SummonOwnerIdleListData {
        // Without a target of their own; the one that waits longest first.
        engine::PoolVector<int32_t> idle_list;
        engine::PoolVector<int32_t> summon_id;  // all, in the order in which they came
    };
    struct Unit {
        const SummonSoliderConfigComponent& config;
        SummonSoliderData& data;
        UnitTransform& transform;
    };
    enum class Death { Told, Silent };

    void RunCommonds();
    void Add(const SummonSoliderConfigComponent& unit);
    void Remove(const SummonSoliderConfigComponent& unit);
    void RecycleIdle(const SummonSoliderConfigComponent& unit);

    void UpdateTarget(size_t owner_index);
    void ShareTargets(const BasicHero& hero, SummonOwnerIdleListData& owner) const;

    void UpdateSummon(int32_t smid);
    void AddRemoveSoldierList(const SummonSoliderConfigComponent& unit, Death death);
    void Act(const Unit& unit);
    void Seek(const Unit& unit);
    void Move(const Unit& unit);
    void Attack(const Unit& unit);
    void ActionClearTarget(const Unit& unit);
    void SetState(SummonSoliderData& data, int32_t next) const;

    bool init_finish_ = false;
    int32_t current_frame_ = 0;
    tolvi::ConcurrentList<int32_t> summon_solid_list_;
    std::vector<Commond> commonds_;
    engine::PoolSet<int32_t> remove_summon_solid_list_;  // in this tick
    // By the hero whom they follow.
    engine::PoolMap<int32_t, SummonOwnerIdleListData> summon_owner_list_datas_;
    std::vector<int32_t> summon_owner_list_;  // in the order of their first summon
};

}  // namespace game
