#pragma once

#include <cstdint>
#include <map>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/state_digest.h"
#include "battle/units/unit_records.h"
#include "engine/core/pool.h"

namespace game {

// What the enemies of all modes have in common: who is alive, who has just come, and who has died. A new one
// acts from the next tick on; all who die in a tick go together at its end.
class SoldierSystem {
  public:
    static constexpr int32_t SOLDIER_DEAD_TYPE_HP = 0;
    static constexpr int32_t SOLDIER_DEAD_TYPE_PATHEND = 1;  // also when its time is up
    static constexpr int32_t SOLDIER_DEAD_TYPE_SOULEATE = 2;

    // In the order in which they came. From any thread.
    tolvi::FixedArray<int32_t> GetAllSoilder() const { return solid_list_.GetReadOnlyArray(); }
    // Once its records are there. Ignored outside a battle.
    void AddSoilder(int32_t smid);
    bool init_finish() const { return init_finish_; }

  protected:
    struct DeadSoldier {
        uint8_t group = 0;  // sides
        int32_t dead_type = SOLDIER_DEAD_TYPE_HP;
    };

    void Init(const BattleStart& start);
    // Takes in those who are new.
    void BeginFrame();
    void Clear();
    void AddTo(StateDigest& digest) const;

    BattleStart start_;
    engine::PoolMap<int32_t, DeadSoldier> remove_solider_list_;  // by id: they go in this order
    std::map<int32_t, int32_t> player_enemey_count_;             // in this tick, by session id of their owner
    // Takes all the dead out of the list of the living.
    void ForgetDead();

  private:
    bool init_finish_ = false;
    tolvi::ConcurrentList<int32_t> solid_list_;
    engine::PoolVector<int32_t> add_solider_list_;
};

}  // namespace game
