#pragma once

#include <cstdint>

#include "engine/ui/graphic.h"

namespace game {

// Signs on the card of a hero who isn't on the field yet, each for a reason to place him.
class CardMarks final : public engine::Graphic {
  public:
    // Shows the signs for the battle as it is now; they don't follow it by themselves. Who isn't on offer has
    // only that of a bond.
    void Show(int32_t skin, bool is_on_offer = true);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    uint8_t shown_ = 0;  // a bit for each sign
};

}  // namespace game
