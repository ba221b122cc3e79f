#pragma once

#include "engine/scene/component.h"
#include "engine/ui/control.h"

namespace game {

// Lets players hear what they touch: buttons, sliders, and everything else.
class UIEffect final : public engine::Component {
  public:
    void OnStep() override;

  private:
    void SilderChange(float);
    void Release();

    engine::Ref<engine::Slider> slider_;  // in the player's hand
    double next_tick_ = 0;                // not before this time
};

}  // namespace game
