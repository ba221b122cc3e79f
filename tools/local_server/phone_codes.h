#pragma once

#include <chrono>
#include <cstdint>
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
//
// Whoever asks, such as an address or a player, has codes of his own, which are good for him alone. So nobody
// uses up those of others.
class PhoneCodes {
  public:
    std::function<Pace::Clock::time_point()> clock = &Pace::Clock::now;  // for tests; before the first call

    // The one before isn't good any more. False when it's too soon for another one: who could ask again and
    // again would guess one at last.
    bool Send(const std::string& phone, const std::string& asker);
    // What was sent there last. Empty: nothing that is still good.
    std::string For(const std::string& phone) const;
    // Uses it up, and so does the fifth wrong one.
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
