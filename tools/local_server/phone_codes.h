#pragma once

#include <functional>
#include <map>
#include <mutex>
#include <string>

#include "tools/local_server/pace.h"

namespace game {

// Six digits that nobody can guess.
std::string RandomDigits();

// Codes that prove that a telephone is somebody's. They stand in the log, in place of messages. From any
// thread.
class PhoneCodes {
  public:
    std::function<Pace::Clock::time_point()> clock = &Pace::Clock::now;  // for tests; before the first call

    // The one before isn't good any more. False when it's too soon for another one: who could ask again and
    // again would guess one at last.
    bool Send(const std::string& phone);
    // What was sent there. Empty: nothing that is still good.
    std::string For(const std::string& phone) const;
    // Uses it up, and so does the fifth wrong one.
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
