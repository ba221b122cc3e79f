#pragma once

#include <utility>

#include "engine/ui/graphic.h"

// Parts of which a home is painted: it looks like a room, not like a window.
namespace game {

// Planks behind everything.
class HomeWall final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The cabinet around the shelves.
class HomeCabinet final : public engine::Graphic {
  public:
    HomeCabinet() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// A board on which things stand. It lies in front of them, and cuts off what reaches lower.
class HomeBoard final : public engine::Graphic {
  public:
    HomeBoard() { SetBlocksTouches(false); }

  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The back of a place on the shelves. It glows in the colour of the thing that stands there, most of all for
// the best ones.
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
