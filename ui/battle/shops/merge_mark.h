#pragma once

#include <cstdint>

#include "engine/ui/graphic.h"

namespace game {

// Marks the card of a hero who makes one on the field stronger.
class MergeMark final : public engine::Graphic {
  public:
    void Tell(int32_t skin);

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
