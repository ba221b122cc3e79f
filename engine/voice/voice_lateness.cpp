#include "engine/voice/voice_lateness.h"

#include <algorithm>
#include <numeric>

namespace engine {

void VoiceLateness::Add(double transit) {
    constexpr int window = 100;        // frames: 2 s
    constexpr float forgets = 0.005f;  // with each frame: in 4 s most of it
    const double fastest = Fastest();
    if (count_++ % window == 0) {
        before_ = recent_;
        recent_ = never;
    }
    recent_ = std::min(recent_, transit);
    const double last_step = static_cast<double>(shares_.size()) - 1;
    // Now that all take so much longer, those that already did weren't late.
    if (const double longer = Fastest() - fastest; longer >= step) {
        const auto steps = static_cast<ptrdiff_t>(std::min(longer / step, last_step));
        shares_[steps] = std::accumulate(shares_.begin(), shares_.begin() + steps + 1, 0.0f);
        std::fill(std::shift_left(shares_.begin(), shares_.end(), steps), shares_.end(), 0.0f);
    }
    const double steps = std::clamp((transit - Fastest()) / step, 0.0, last_step);
    for (float& share : shares_) share *= 1 - forgets;
    shares_[static_cast<size_t>(steps)] += forgets;
    all_shares_ += (1 - all_shares_) * forgets;
}

double VoiceLateness::Target() const {
    constexpr float nearly_all = 0.97f;
    constexpr double margin = 4, least = 12;  // ms: the device asks a little early or late, too
    float sum = 0;
    int steps = 0;
    for (const float share : shares_) {
        ++steps;
        sum += share;
        if (sum >= nearly_all * all_shares_) break;
    }
    return std::max(steps * step + margin, least);
}

}  // namespace engine
