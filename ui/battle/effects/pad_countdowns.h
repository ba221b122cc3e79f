#pragma once

#include <cstdint>
#include <map>
#include <string_view>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// In how many waves a pad begins to strengthen who stands there, and how many formations do: numbers at it.
class PadCountdowns final : public StagePart, public tolvi::WorldSingleton<PadCountdowns> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Exit() override;

  private:
    void Begin(int32_t pad, std::string_view effect, int32_t wave);
    void SetWave(int32_t wave);

    std::map<int32_t, int32_t> waves_;  // by pad
    int32_t wave_ = 0;
};

}  // namespace game
