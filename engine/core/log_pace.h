#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <utility>

#include "engine/core/code_place.h"

namespace engine {

// Counts how often each place of the code logs, as strangers or a fault in a loop could fill the disk.
class LogPace {
  public:
    using Clock = std::chrono::steady_clock;
    static constexpr int most = 20;  // lines of a place in a second

    // Empty if this line is left out; else how many of its place were, before it.
    std::optional<int> Take(const CodePlace& place, Clock::time_point now) {
        Second& second = seconds_[{place.file, place.line}];
        if (now - second.begin >= std::chrono::seconds(1))
            second = {.begin = now, .left_out = second.left_out};
        if (++second.lines > most) {
            ++second.left_out;
            return std::nullopt;
        }
        return std::exchange(second.left_out, 0);
    }

  private:
    struct Second {
        Clock::time_point begin;
        int lines = 0, left_out = 0;
    };
    std::map<std::pair<const char*, int>, Second> seconds_;
};

}  // namespace engine
