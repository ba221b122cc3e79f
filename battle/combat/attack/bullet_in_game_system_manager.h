#pragma once

#include <cstdint>

#include "base/concurrent_list.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "engine/core/pool.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct BulletConfigVO;

// Bullets on their way. A bullet only takes time: it never misses what it was shot at. Some spring on from
// one enemy to the next.
class BulletInGameSystemManager : public tolvi::WorldSingleton<BulletInGameSystemManager> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // Bullets that spring, in the order in which they were shot. From any thread.
    tolvi::FixedArray<int32_t> GetBulletsList() const { return bullets_list_.GetReadOnlyArray(); }

    // Shoots a bullet, which hits with this command when it arrives.
    void BulletDoAttack(bool is_hero_make, int32_t hero_smid, int32_t target_smid,
                        const BulletConfigVO* config, engine::FixedVec3 start_pos, engine::FixedVec3 end_pos,
                        int32_t bucket_id);

  private:
    struct Shot {
        bool is_hero_make;  // it starts where the hero's weapon is
        int32_t hero_smid;
        int32_t target_smid;
        const BulletConfigVO* config;
        engine::FixedVec3 start_pos;
        engine::FixedVec3 end_pos;
        int32_t bucket_id;
    };
    struct EjectionBulletV2VO {
        int32_t smid;
        Shot next;
        int32_t eject_count;       // shots behind the next one
        int32_t attack_frame = 0;  // when the last one hits
    };

    static int32_t DoSingleBulletAttack(const Shot& shot);
    static bool UpdateEjectBullet(int32_t now, EjectionBulletV2VO& bullet);

    engine::PoolVector<EjectionBulletV2VO> bullets_;  // in the order in which they were shot
    tolvi::ConcurrentList<int32_t> bullets_list_;     // their ids
    bool init_finish_ = false;
};

}  // namespace game
