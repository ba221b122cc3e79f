#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/combat/attack/attack_commond.h"
#include "battle/combat/attack/hit_merger.h"
#include "battle/loop/state_digest.h"

namespace game {

// Hits on enemies. They are resolved all together in the attack step of the tick, never inside DoAttack.
// Until then, those by the same hero of the same kind on the same enemy become one.
class AttackCommondSystem : public tolvi::WorldSingleton<AttackCommondSystem> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Takes one from the pool and writes all but its id.
    AttackCommond& CreateAttackCommond(const AttackCommond& values);
    AttackCommond& GetAttackCommond(int32_t bucket_id) { return pool_.GetCommondByID(bucket_id); }
    // For a hit that is not handed over after all.
    void ReturnCommond(int32_t bucket_id) { pool_.UnSpawn(bucket_id); }
    void DoAttack(int32_t bucket_id);
    // In the frame `damage_frame`.
    void DoAttack(int32_t bucket_id, int32_t damage_frame);

  private:
    AttackCommondCacheBucket pool_;
    std::vector<int32_t> queue_;      // by bucket id
    std::vector<int32_t> resolving_;  // empty between ticks; keeps its memory
    HitMerger merger_;
    bool init_finish_ = false;
};

}  // namespace game
