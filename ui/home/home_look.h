#pragma once

#include <utility>

#include "engine/ui/graphic.h"

// What a home is painted with: it's a room, and no window.
namespace game {

// Planks, behind everything.
class HomeWall final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Around the shelves.
class HomeCabinet final : public engine::Graphic {
  public:
    HomeCabinet() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// On which things stand. It lies in front of them, and cuts off what reaches lower.
class HomeBoard final : public engine::Graphic {
  public:
    HomeBoard() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The back of a place on the shelves. What stands there lights it in its colour, the best most of all.
class HomeNiche final : public engine::Graphic {
  public:
    enum class Glow { None, Quiet, Strong };
    void SetGlow(Glow glow, const engine::Color& color = {}) {
        const bool is_other = std::exchange(glow_, glow) != glow;
        if (std::exchange(color_, color) != color || is_other) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    Glow glow_ = Glow::None;
    engine::Color color_;
};

}  // namespace game
