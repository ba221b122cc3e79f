#pragma once

#include "ui/base/add_on.h"
#include "ui/base/screen_target.h"

namespace game {

// Lets a picture of a hand tap on something. It comes from where the screen has room, and touches the edge:
// what is written there is still to be read.
//
//     PointingHand::On(teach_finger_gob)->PointAt(ScreenTarget("mainUI/start_button"));
class PointingHand final : public AddOn<PointingHand> {
  public:
    PointingHand() = default;
    PointingHand(const PointingHand& other) : AddOn(other) {}

    void PointAt(ScreenTarget target);
    void OnLateStep() override;

  private:
    ScreenTarget target_;
    float seconds_ = 0;
};

}  // namespace game
