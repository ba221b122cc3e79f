#pragma once

#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// Lets a bar glide to its new value, unless it is set meanwhile.
//
//     SlideBar::On(shield_bar)->SlideTo(0.5f);
class SlideBar final : public AddOn<SlideBar> {
  public:
    SlideBar() = default;
    SlideBar(const SlideBar& other) : AddOn(other) {}

    void SlideTo(float value, float seconds = 0.5f);
    void OnStep() override;

  private:
    float from_ = 0, to_ = 0, shown_ = 0;
    float seconds_ = 0, seconds_left_ = 0;
};

// Moves a bar closer to its value by and by, for a value that may change at any time. Called in each frame.
void Follow(const engine::Widget<engine::ProgressBar>& bar, float value);

}  // namespace game
