#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "tools/local_server/pace.h"

namespace game {

// Six random digits for a code, from a generator that can't be predicted.
std::string RandomDigits();

// Codes by which players prove that a telephone number is theirs. They are written to the log instead of
// being sent. Can be used on any thread.
class PhoneCodes {
  public:
    std::function<Pace::Clock::time_point()> clock = &Pace::Clock::now;  // for tests; before the first call

    // Makes a new code, and the last one invalid. Returns false if it's too soon after the last one, as more
    // codes would mean more chances to guess one.
    bool Send(const std::string& phone);
    // The valid code for a number; empty if there is none.
    std::string For(const std::string& phone) const;
    // Checks a code and uses it up. After five wrong attempts it's used up, too.
    bool Take(const std::string& phone, const std::string& digits);

  private:
    struct Code {
        std::string digits;  // empty: used up
        int tries = 0;
        Pace of_minute{1, std::chrono::seconds(55)};  // clients offer the next one after 60
        Pace of_day{10, std::chrono::minutes(24 * 60 / 10)};
    };

    mutable std::mutex mutex_;
    std::map<std::string, Code> codes_;  // by telephone number
};

}  // namespace game
