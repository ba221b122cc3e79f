#pragma once

#include <map>
#include <mutex>
#include <string>

namespace game {

// Six digits that nobody can guess.
std::string RandomDigits();

// Codes that prove that a telephone is somebody's. They stand in the log, in place of messages. From any
// thread.
class PhoneCodes {
  public:
    // The one before isn't good any more.
    void Send(const std::string& phone);
    // What was sent there. Empty: nothing that is still good.
    std::string For(const std::string& phone) const;
    // Uses it up, and so does the fifth wrong one.
    bool Take(const std::string& phone, const std::string& digits);

  private:
    struct Code {
        std::string digits;
        int tries = 0;
    };

    mutable std::mutex mutex_;
    std::map<std::string, Code> codes_;  // by telephone number
};

}  // namespace game
