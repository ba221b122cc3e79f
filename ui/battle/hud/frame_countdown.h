#pragma once

#include <cstdint>
#include <string>

#include "engine/core/callback.h"
#include "engine/ui/control.h"
#include "ui/base/add_on.h"

namespace game {

// Makes a text count down to a frame of the battle, in whole seconds: the last one reads 0. It stands still
// when the battle does, and is hidden without an end.
//
//     FrameCountdown::On(next_wave_time_text)->Until(start_of_next_wave, length_of_this_one);
class FrameCountdown final : public AddOn<FrameCountdown> {
  public:
    FrameCountdown() = default;
    FrameCountdown(const FrameCountdown& other) : AddOn(other) {}

    // May be called in every frame, or once. The countdown hides for frames that are over, and for 0 or less.
    // `length` is the whole time for the bar; 0: what is left now.
    void Until(int32_t frame, int32_t length = 0);

    engine::Callback<std::string(int64_t seconds)> text;  // how they read; "12s" if nothing else is said
    engine::Widget<engine::ProgressBar> share;            // of the time that is left

    void OnStep() override;

  private:
    int32_t end_ = 0;
    int32_t length_ = 0;
    int32_t shown_ = -1;  // seconds
};

}  // namespace game
