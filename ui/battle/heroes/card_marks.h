#pragma once

#include <cstdint>

#include "engine/ui/graphic.h"

namespace game {

// Signs on the card of a hero whom the player doesn't have on the field yet: what speaks for him.
class CardMarks final : public engine::Graphic {
  public:
    // As things stand now.
    void Show(int32_t skin);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    uint8_t shown_ = 0;  // a bit for each sign
};

}  // namespace game
