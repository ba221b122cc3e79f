#pragma once

#include "engine/ui/graphic.h"

namespace game {

// Lies behind a thing in its cell, in the colour of its quality.
class QualityFrame final : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    engine::Color color_;
};

}  // namespace game
