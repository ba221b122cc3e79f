#pragma once

#include "base/singleton.h"

namespace game {

// Bullets on their way.
class BulletInGameSystemManager : public tolvi::WorldSingleton<BulletInGameSystemManager> {
  public:
    void Init();
    void FrameUpdate();
    void Clear();
};

}  // namespace game
