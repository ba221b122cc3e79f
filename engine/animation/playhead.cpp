/*
 * Follows the time of one clip and reports the events that each step passes. The constructor sorts
 * the events, puts a marker for the end behind them and finds the first one still to come. Advance
 * walks on from there, and a looping clip begins again at the first event after the marker.
 */
#include "engine/animation/playhead.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine {

namespace {

// What a frame makes up for; the laps beyond are left out.
constexpr int most_laps_in_a_frame = 100;

}  // namespace

Playhead::Playhead(Clip clip, double normalized_time)
    : length_(std::max(0.001f, clip.length)),
      time_(std::max(0.0, normalized_time) * length_),
      events_(std::move(clip.events)),
      loops_(clip.wrap == Wrap::Loop) {
    const auto end = static_cast<float>(length_);
    std::erase_if(events_, [](const AnimationEvent& event) { return event.method.empty(); });
    for (AnimationEvent& event : events_) {
        if (event.time < 0 || event.time > end) event.time = end;
    }
    std::stable_sort(events_.begin(), events_.end(),
                     [](const AnimationEvent& a, const AnimationEvent& b) { return a.time < b.time; });
    events_.push_back({"", end});

    // With a length of 2 and a start at 1.25, time_ is 2.5 and the lap starts at 2: an event at
    // 0.3 is skipped, one at 0.5 still comes.
    if (loops_) lap_start_ = std::floor(time_ / length_) * length_;
    while (next_ + 1 < events_.size() && lap_start_ + events_[next_].time < time_) ++next_;
}

std::vector<AnimationEvent> Playhead::Advance(double seconds) {
    time_ += std::max(0.0, seconds);
    // A hair of tolerance, so that ten frames of 0.1 s fill a second.
    const double now = time_ + 1e-6;
    std::vector<AnimationEvent> passed;
    int laps = 0;
    while (next_ < events_.size() && lap_start_ + events_[next_].time <= now) {
        passed.push_back(events_[next_++]);
        if (next_ < events_.size() || !loops_) continue;
        next_ = 0;
        lap_start_ =
            ++laps < most_laps_in_a_frame ? lap_start_ + length_ : std::floor(now / length_) * length_;
    }
    return passed;
}

}  // namespace engine
