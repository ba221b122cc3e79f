#pragma once

#include "engine/render/paint_list.h"
#include "engine/scene/component.h"
#include "engine/ui/control.h"

namespace engine {
class Painter;
}

namespace game {

// Lets players hear what they touch: buttons, sliders, and everything else. In the hall they also see where
// they touch.
class UIEffect final : public engine::Component {
  public:
    void OnCreate() override;
    void OnStep() override;

  private:
    void SilderChange(float);
    void Release();
    void Draw(engine::Painter& painter);

    engine::Ref<engine::Slider> slider_;  // in the player's hand
    double next_tick_ = 0;                // not before this time
    engine::PaintList click_effect_;      // a ring about the place that was touched
    engine::Vec2 touched_;                // in pixels
    double shown_until_ = 0;
};

}  // namespace game
