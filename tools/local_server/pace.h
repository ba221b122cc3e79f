#pragma once

#include <algorithm>
#include <chrono>
#include <cstddef>
#include <map>

namespace game {

// Limits how often somebody may do something: some times at once, and once more after each pause.
//
//     Pace pace{5, std::chrono::seconds(1)};
//     if (!pace.Take(now)) return refused::TooFast;
class Pace {
  public:
    using Clock = std::chrono::steady_clock;

    Pace(int most, Clock::duration pause) : reserve_(pause * (most - 1)), pause_(pause) {}

    bool Has(Clock::time_point now) const { return due_ - now <= reserve_; }
    // Returns false if it's too soon.
    bool Take(Clock::time_point now) {
        if (!Has(now)) return false;
        due_ = std::max(due_, now) + pause_;
        return true;
    }
    // Whether nothing is left of what was done before.
    bool IsRested(Clock::time_point now) const { return due_ <= now; }

  private:
    Clock::duration reserve_, pause_;
    Clock::time_point due_;  // of the next one, if all came one by one
};

// The same for each of many, such as players or addresses.
//
//     Paces<int32_t> orders{10, std::chrono::milliseconds(300)};
//     if (!orders.Take(player, now)) return refused::TooManyOrders;
template <class Who>
class Paces {
  public:
    Paces(int most, Pace::Clock::duration pause) : first_(most, pause) {}

    bool Has(const Who& who, Pace::Clock::time_point now) const {
        const auto pace = by_who_.find(who);
        return pace == by_who_.end() || pace->second.Has(now);
    }
    bool Take(const Who& who, Pace::Clock::time_point now) {
        constexpr size_t many = 10'000;
        if (by_who_.size() >= many)
            std::erase_if(by_who_, [now](const auto& one) { return one.second.IsRested(now); });
        return by_who_.try_emplace(who, first_).first->second.Take(now);
    }

  private:
    const Pace first_;
    std::map<Who, Pace> by_who_;
};

}  // namespace game
