#pragma once

#include "base/singleton.h"

namespace game {

// AI players who play against others.
class PvpRobotManager : public tolvi::WorldSingleton<PvpRobotManager> {
  public:
    void Init();
    void Update();
    void Clear();
};

}  // namespace game
