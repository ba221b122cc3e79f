#pragma once

#include "base/singleton.h"

namespace game {

// What heroes have summoned.
class SummonSoliderSystem : public tolvi::WorldSingleton<SummonSoliderSystem> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();
};

}  // namespace game
