#pragma once

#include "engine/ui/graphic.h"

namespace game {

// Round a player's face: a disc, of which the face leaves the edge free.
class FaceRing final : public engine::Graphic {
  public:
    static constexpr engine::Color plain = engine::Hex(0x8fb4dc);

    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    engine::Color color_ = plain;
};

}  // namespace game
