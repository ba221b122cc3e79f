#pragma once

#include <algorithm>
#include <chrono>

namespace game {

// Limits how often somebody may do something: some times at once, and once more after each pause.
//
//     Pace pace{5, std::chrono::seconds(1)};
//     if (!pace.Take(now)) return refused::TooFast;
class Pace {
  public:
    using Clock = std::chrono::steady_clock;

    Pace(int most, Clock::duration pause) : reserve_(pause * (most - 1)), pause_(pause) {}

    // Returns false if it's too soon.
    bool Take(Clock::time_point now) {
        const Clock::time_point due = std::max(due_, now);
        if (due - now > reserve_) return false;
        due_ = due + pause_;
        return true;
    }

  private:
    Clock::duration reserve_, pause_;
    Clock::time_point due_;  // of the next one, if all came one by one
};

}  // namespace game
