#pragma once

#include "engine/ui/graphic.h"

namespace game {

// Round a row of a list: the player himself.
class GoldBorder final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
