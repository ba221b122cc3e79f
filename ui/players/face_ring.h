#pragma once

#include <utility>

#include "ui/players/ornament_art.h"

namespace game {

// A disc behind a player's face, which leaves its edge free. It glows in the colour of his frame, and a large
// one has the whole frame behind it.
class FaceRing final : public engine::Graphic {
  public:
    static constexpr engine::Color plain = engine::Hex(0x8fb4dc);

    FaceRing() { SetBlocksTouches(false); }

    // Sets the frame that the player wears; there is none at first.
    void SetFrame(const OrnamentArt& frame) {
        if (std::exchange(frame_, frame) != frame) Repaint();
    }

    void SetColor(const engine::Color& color) { SetFrame({.icon = {}, .color = color}); }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    OrnamentArt frame_{.icon = {}, .color = plain};
};

}  // namespace game
