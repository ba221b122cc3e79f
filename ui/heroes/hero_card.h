#pragma once

#include <utility>

#include "engine/ui/graphic.h"

// What a hero's card is painted with, besides the picture.
namespace game {

// Around the chosen one.
class ChosenRing final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// Lies on the picture: below it's dark for the name, all of it for a hero that the player hasn't got.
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
