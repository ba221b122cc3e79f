#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct BulletConfigVO;

// Bullets on their way.
class BulletInGameSystemManager : public tolvi::WorldSingleton<BulletInGameSystemManager> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();

    // It hits with this command when it arrives.
    void BulletDoAttack(bool is_hero_make, int32_t hero_smid, int32_t target_smid,
                        const BulletConfigVO* config, engine::FixedVec3 start_pos, engine::FixedVec3 end_pos,
                        int32_t bucket_id);
};

}  // namespace game
