#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/singleton.h"
#include "battle/robots/gve_basic_robot.h"

namespace game {

// Robots who play side by side with people. Their session ids are negative; in raids they are very high.
class GveRobotManager : public tolvi::WorldSingleton<GveRobotManager> {
  public:
    // One for each such seat that has a player.
    void Init(const std::vector<int32_t>& sites);
    void FrameUpdate();
    void Clear() { robots_.clear(); }
    void AddTo(StateDigest& digest) const;

  private:
    std::vector<std::unique_ptr<GveBasicRobot>> robots_;
};

}  // namespace game
