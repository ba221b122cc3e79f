#pragma once

#include <utility>

#include "ui/players/ornament_art.h"

namespace game {

// Round a player's face: a disc, of which the face leaves the edge free. In the colour of his frame it glows,
// and a large one has the whole frame behind it.
class FaceRing final : public engine::Graphic {
  public:
    static constexpr engine::Color plain = engine::Hex(0x8fb4dc);

    // None at first.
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
