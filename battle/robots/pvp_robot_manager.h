#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/singleton.h"
#include "battle/robots/pvp_basic_robot.h"

namespace game {

// Robots who play against others.
class PvpRobotManager : public tolvi::WorldSingleton<PvpRobotManager> {
  public:
    void Init() { Clear(); }
    // One for each player who is a robot, by the seats of the battle.
    void InitRobot(const std::vector<int32_t>& sites);
    void Update();
    void Clear() { robots_.clear(); }
    void AddTo(StateDigest& digest) const;

  private:
    std::vector<std::unique_ptr<PvpBasicRobot>> robots_;
};

}  // namespace game
