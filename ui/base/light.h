#pragma once

#include "engine/ui/graphic.h"

// What lies over and behind paintings.
namespace game {

// Darkens a landscape towards the right, where text stands.
class ColumnShade final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// A soft and round one, behind somebody.
class Glow : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

    engine::Color color_ = engine::Hex(0xffcf54);
};

// With a ring, in which something lies.
class GlowingRing final : public Glow {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
