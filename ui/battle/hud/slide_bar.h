#pragma once

#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// Lets a bar glide to its new value in half a second, unless it is set meanwhile.
//
//     SlideBar::On(shield_bar)->SlideTo(0.5f);
class SlideBar final : public AddOn<SlideBar> {
  public:
    SlideBar() = default;
    SlideBar(const SlideBar& other) : AddOn(other) {}

    void SlideTo(float value);
    void OnStep() override;

  private:
    float from_ = 0, to_ = 0, shown_ = 0;
    float seconds_left_ = 0;
};

}  // namespace game
