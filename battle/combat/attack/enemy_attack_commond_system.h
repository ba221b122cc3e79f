#pragma once

#include <cstdint>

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
};

}  // namespace game
