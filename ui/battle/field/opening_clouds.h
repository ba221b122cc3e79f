#pragma once

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Clouds, through which the eye comes down to the field. They part to both sides.
class OpeningClouds final : public StagePart, public tolvi::WorldSingleton<OpeningClouds> {
  public:
    void Draw(const StageFrame& frame) override;
};

}  // namespace game
