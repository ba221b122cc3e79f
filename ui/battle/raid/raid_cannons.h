#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// The shots of cannons in raids: those of all rooms at a dragon, and those of enemies at pads.
class RaidCannons final : public StagePart, public tolvi::WorldSingleton<RaidCannons> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

  private:
    void InitCannons(const std::vector<int32_t>& rooms) { rooms_ = rooms; }
    void CannonAttack();
    static void CannonLastAttack();
    static void CannonFire(int32_t session_id, int32_t pad);

    std::vector<int32_t> rooms_;
    engine::Vec3 forward_ = {0, 0, 1};  // away from the player
};

}  // namespace game
