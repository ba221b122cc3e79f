#pragma once

#include "engine/ui/graphic.h"

namespace game {

// A border around the player's own row in a list.
class GoldBorder final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
