#pragma once

#include "base/singleton.h"
#include "engine/render/glyph_atlas.h"
#include "ui/battle/stage_part.h"

namespace game {

// What somebody suffers from or is helped by, for as long as it works: slowness, fire, a shield... They are a
// sprite or two each, so that a skill may slow a thousand enemies.
class UnitMarks final : public StagePart, public tolvi::WorldSingleton<UnitMarks> {
  public:
    void Draw(const StageFrame& frame) override;

  private:
    float seconds_ = 0;
};

}  // namespace game
