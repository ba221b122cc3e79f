#pragma once

#include <string>

#include "engine/animation/figure.h"
#include "engine/ui/graphic.h"

namespace engine {

// What stands in for a figure on a canvas that has no art: its icon in a ring of its colour. It's the body
// that the figure moves.
class FlatFigure final : public Graphic {
  public:
    // With a Figure on the object and the body below it, or only the body where there is a figure already.
    static Figure& Build(SceneObject& object, const std::string& name);

    FlatFigure(std::string icon, const Color& color) : icon_(std::move(icon)), color_(color) {
        SetBlocksTouches(false);
    }

    void OnStep() override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    std::string icon_;
    Color color_;
    Color tint_;  // of the figure
};

}  // namespace engine
