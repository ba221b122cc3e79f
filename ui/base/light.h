#pragma once

#include "engine/ui/graphic.h"

// Shades and glows that lie over and behind paintings.
namespace game {

// Darkens a landscape towards the right, where text stands.
class ColumnShade final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// A soft, round light behind somebody.
class Glow : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

    engine::Color color_ = engine::Hex(0xffcf54);
};

// A glow with a ring, in which something lies.
class GlowingRing final : public Glow {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

}  // namespace game
