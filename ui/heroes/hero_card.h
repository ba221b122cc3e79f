#pragma once

#include <utility>

#include "engine/ui/graphic.h"

// Parts of which a hero's card is painted, besides the picture.
namespace game {

// A ring around the chosen card.
class ChosenRing final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Darkens the lower part of the picture for the name, and all of it for a hero whom the player hasn't got.
class HeroShade final : public engine::Graphic {
  public:
    void SetDark(bool is_dark) {
        if (std::exchange(is_dark_, is_dark) != is_dark) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    bool is_dark_ = false;
};

}  // namespace game
