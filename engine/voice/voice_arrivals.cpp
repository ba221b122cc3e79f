#include "engine/voice/voice_arrivals.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

VoiceArrivals::VoiceArrivals() {
    waiting_.reserve(most_waiting + 1);
}

double VoiceArrivals::Earliest(int64_t place) const {
    return lateness_.Fastest() + VoiceFrame::milliseconds * static_cast<double>(place);
}

void VoiceArrivals::Take(VoiceFrame frame, double now) {
    const int64_t place = PlaceOf(frame.number, now);
    Judge(place, now - VoiceFrame::milliseconds * static_cast<double>(place), frame.begins);
    const auto next = std::ranges::lower_bound(waiting_, place, {}, &Arrival::place);
    if (next != waiting_.end() && next->place == place) return;
    waiting_.insert(next, {place, std::move(frame.opus)});
    if (waiting_.size() > most_waiting) RemoveFirst();
}

// Numbers say what comes behind what, and the clock where that is. Whoever comes anew begins with any number,
// and after a long silence his clock and ours have drifted apart.
int64_t VoiceArrivals::PlaceOf(uint32_t number, double now) {
    constexpr double long_silence = 10'000, most_off = 400;
    const int64_t by_number = last_place_ + static_cast<int32_t>(number - last_number_);
    if (!lateness_.IsKnown() || now - last_time_ > long_silence ||
        std::abs(now - Earliest(by_number)) > most_off) {
        const double fastest = lateness_.IsKnown() ? lateness_.Fastest() : 0;
        last_place_ = static_cast<int64_t>(std::ceil((now - fastest) / VoiceFrame::milliseconds));
    } else {
        last_place_ = by_number;
    }
    last_number_ = number;
    last_time_ = now;
    return last_place_;
}

// A frame that is lost comes with the next one, as its copy: that's how late it was. It's judged three frames
// later, as some overtake others.
void VoiceArrivals::Judge(int64_t place, double transit, bool begins) {
    constexpr int64_t patience = 3;
    const auto size = static_cast<int64_t>(came_.size());
    const auto at = [&](int64_t one) -> Came& { return came_[static_cast<size_t>(one % size)]; };
    if (!lateness_.IsKnown() || place <= judged_) lateness_.Add(transit);
    if (place <= judged_) return;
    at(place) = {place, transit, begins};
    judged_ = std::max(judged_, place - size + 1);
    while (judged_ < place - patience) {
        ++judged_;
        const Came& own = at(judged_);
        const Came& next = at(judged_ + 1);
        if (own.place == judged_) {
            lateness_.Add(own.transit);
        } else if (next.place == judged_ + 1 && !next.begins) {
            lateness_.Add(next.transit + VoiceFrame::milliseconds);
        }
    }
}

}  // namespace engine
