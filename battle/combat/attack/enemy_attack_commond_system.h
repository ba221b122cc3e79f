#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"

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
    std::vector<int32_t> commond_queue_;  // by bucket id
    bool init_finish_ = false;
};

}  // namespace game
