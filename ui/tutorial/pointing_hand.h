#pragma once

#include <optional>

#include "engine/ui/graphic.h"
#include "ui/base/screen_target.h"

namespace game {

// A hand that taps on something. It comes from where the screen has room, and touches the edge: what is
// written there is still to be read.
//
//     teach_finger_gob->PointAt(ScreenTarget("mainUI/start_button"));
class PointingHand final : public engine::Graphic {
  public:
    PointingHand() { SetBlocksTouches(false); }

    void PointAt(ScreenTarget target);
    // In pixels; nothing while it can't be seen.
    std::optional<engine::Rect> Target() { return target_.Find(); }
    void OnLateStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    ScreenTarget target_;
    engine::Vec3 placed_;
    float seconds_ = 0;
    float lifted_ = 0;  // points
};

}  // namespace game
