#pragma once

#include <chrono>
#include <cstdint>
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
//
// A code is only valid for whoever has asked for it, such as an address or a player. So nobody uses up the
// codes of others.
class PhoneCodes {
  public:
    std::function<Pace::Clock::time_point()> clock = &Pace::Clock::now;  // for tests; before the first call

    // Makes a new code, and the last one invalid. Returns false if it's too soon after the last one, as more
    // codes would mean more chances to guess one.
    bool Send(const std::string& phone, const std::string& asker);
    // The code that was sent there last; empty if it isn't valid any more.
    std::string For(const std::string& phone) const;
    // Checks a code and uses it up. After five wrong attempts it's used up, too.
    bool Take(const std::string& phone, const std::string& asker, const std::string& digits);

  private:
    struct Code {
        std::string digits;  // empty: used up
        int tries = 0;
        Pace of_minute{1, std::chrono::seconds(55)};  // clients offer the next one after 60
        Pace of_day{10, std::chrono::minutes(24 * 60 / 10)};
    };
    struct Phone {
        std::map<std::string, Code> codes;  // by who has asked
        std::string latest;                 // of these
        Pace of_day{100, std::chrono::minutes(24 * 60 / 100)};
    };

    mutable std::mutex mutex_;
    std::map<std::string, Phone> phones_;  // by number
    Paces<std::string> askers_{50, std::chrono::minutes(5)};
};

}  // namespace game
