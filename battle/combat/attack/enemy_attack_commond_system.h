#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "engine/core/pool.h"

namespace game {

// The hits of enemies on what heroes have summoned.
class EnemyAttackCommondSystem : public tolvi::WorldSingleton<EnemyAttackCommondSystem> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();

    // A hit taken from the pool of AttackCommondSystem.
    void DoAttack(int32_t bucket_id);

  private:
    engine::PoolVector<int32_t> commond_queue_;  // by bucket id
    bool init_finish_ = false;
};

}  // namespace game
