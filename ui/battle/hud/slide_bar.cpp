#include "ui/battle/hud/slide_bar.h"

#include <algorithm>

#include "engine/scene/runtime.h"

namespace game {

void SlideBar::SlideTo(float value, float seconds) {
    const auto* bar = Object().Get<engine::ProgressBar>();
    if (!bar || (seconds_left_ > 0 && value == to_)) return;
    from_ = shown_ = bar->Value();
    to_ = value;
    seconds_ = seconds_left_ = seconds;
}

void SlideBar::OnStep() {
    if (seconds_left_ == 0) return;
    auto* bar = Object().Get<engine::ProgressBar>();
    if (!bar || bar->Value() != shown_) {  // somebody has set it meanwhile
        seconds_left_ = 0;
        return;
    }
    const auto delta = static_cast<float>(engine::Runtime::Current().Clock().delta);
    seconds_left_ = std::max(seconds_left_ - delta, 0.0f);
    bar->SetValue(to_ + (from_ - to_) * seconds_left_ / seconds_);
    shown_ = bar->Value();
}

void Follow(const engine::Widget<engine::ProgressBar>& bar, float value) {
    if (!bar) return;
    const auto step = static_cast<float>(std::min(engine::Runtime::Current().Clock().delta, 1.0));
    bar->SetValue(bar->Value() + (value - bar->Value()) * step);
}

}  // namespace game
