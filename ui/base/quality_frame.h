#pragma once

#include "engine/ui/graphic.h"

namespace game {

// Lies behind a thing in its cell, in the colour of its quality.
class QualityFrame final : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }
    // Where the colour is strong: behind a thing that lies there, or behind a head.
    enum class Light { Below, Above };
    void SetLight(Light light) {
        if (std::exchange(light_, light) != light) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    engine::Color color_;
    Light light_ = Light::Below;
};

}  // namespace game
