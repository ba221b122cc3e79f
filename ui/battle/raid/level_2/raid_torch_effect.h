#pragma once

#include <array>
#include <cstdint>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Torches behind the field, one for each piece of the map that has been found.
class RaidTorchEffect final : public StagePart, public tolvi::WorldSingleton<RaidTorchEffect> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

  private:
    static constexpr size_t most = 3;

    void Light(int32_t count) { burning_ = count; }

    int32_t burning_ = 0;
    std::array<float, most> heat_ = {};  // 0 dark, 1 burns
    float seconds_ = 0;
};

}  // namespace game
