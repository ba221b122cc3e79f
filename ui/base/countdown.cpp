#include "ui/base/countdown.h"

#include <algorithm>
#include <cmath>

#include "app/stores/server.h"
#include "app/text/time_texts.h"
#include "engine/scene/runtime.h"
#include "engine/ui/text.h"

namespace game {

namespace {

double SecondsUntil(int64_t server_ms) {
    return static_cast<double>(server_ms - Server::Now()) / 1000;
}

}  // namespace

void Countdown::Until(int64_t server_ms, double of_seconds) {
    Start(Way::Down, std::max(0.0, SecondsUntil(server_ms)), of_seconds);
}

void Countdown::For(double seconds) {
    Start(Way::Down, std::max(0.0, seconds));
}

void Countdown::Since(int64_t server_ms) {
    Start(Way::Up, std::max(0.0, -SecondsUntil(server_ms)));
}

void Countdown::Stop() {
    way_ = Way::None;
    if (Attached()) Object().SetActive(false);
}

void Countdown::Start(Way way, double seconds, double of_seconds) {
    if (!Attached()) return;
    way_ = way;
    from_ = seconds;
    whole_ = of_seconds > 0 ? of_seconds : seconds;
    began_ = engine::Runtime::Current().Clock().real_total;
    server_began_ = Server::Now();
    shown_ = -1;
    Object().SetActive(true);
    Draw(seconds);
}

// Neither clock is enough alone: the device's may be set back, and the frames stand still while the device
// sleeps.
double Countdown::Passed() const {
    const double by_frames = engine::Runtime::Current().Clock().real_total - began_;
    return std::max(by_frames, -SecondsUntil(server_began_));
}

void Countdown::OnStep() {
    if (way_ == Way::None) return;
    if (way_ == Way::Up) return Draw(from_ + Passed());
    const double left = from_ - Passed();
    if (left > 0) return Draw(left);
    share->SetValue(0);
    Stop();
    // Called on a copy: the callback may begin the countdown anew, or replace itself.
    if (const engine::Callback<void()> then = ended) then();
}

void Countdown::Draw(double seconds) {
    share->SetValue(whole_ > 0 ? static_cast<float>(seconds / whole_) : 0);
    // The last second reads 1: at 0 it's over.
    const auto whole = static_cast<int64_t>(way_ == Way::Up ? std::floor(seconds) : std::ceil(seconds));
    if (std::exchange(shown_, whole) == whole) return;
    if (auto* widget = Object().Get<engine::Text>()) {
        widget->SetValue(text ? text(whole) : TimeTexts::GetSecondDesc(static_cast<int32_t>(whole)));
    }
}

}  // namespace game
