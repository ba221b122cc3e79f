#pragma once

#include "base/singleton.h"
#include "engine/math/vector.h"
#include "ui/battle/stage_part.h"

namespace game {

struct Unit;

// The bars above those who were hit. They are no widgets: thousands of moving ones would lay out the canvas
// anew in each frame.
class HpBarLayer final : public StagePart, public tolvi::WorldSingleton<HpBarLayer> {
  public:
    void Draw(const StageFrame& frame) override;

  private:
    static void DrawBar(const StageFrame& frame, const Unit& unit, float health, float shield);
};

}  // namespace game
