#pragma once

#include <optional>

#include "engine/ui/graphic.h"
#include "ui/base/screen_target.h"

namespace game {

// A hand that taps on a target. It comes from the side with enough room, and touches the target's edge, so
// that its text stays readable.
//
//     teach_finger_gob->PointAt(ScreenTarget("mainUI/start_button"));
class PointingHand final : public engine::Graphic {
  public:
    PointingHand() { SetBlocksTouches(false); }

    void PointAt(ScreenTarget target);
    // The target in pixels; empty while it can't be seen.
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
