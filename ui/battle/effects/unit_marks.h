#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "ui/battle/effects/unit_memory.h"
#include "ui/battle/stage_part.h"

namespace game {

// What somebody suffers from or is helped by, for as long as it works: slowness, fire, a shield... They are a
// sprite or two each, so that a skill may slow a thousand enemies.
class UnitMarks final : public StagePart, public tolvi::WorldSingleton<UnitMarks> {
  public:
    void Draw(const StageFrame& frame) override;
    void Clear() override { marks_.Clear(); }

  private:
    UnitMemory<uint8_t> marks_;  // bits: rows of the source file
    uint32_t frame_ = 0;
    float seconds_ = 0;
};

}  // namespace game
