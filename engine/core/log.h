#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/text.h"

namespace engine {

enum class LogLevel { Info, Warning, Error };

// Writes the message exactly, one whole line, from any thread. Never log a password, a token or a key.
void Log(LogLevel level, std::string_view message);

template <class... Pieces>
void LogInfo(const Pieces&... pieces) {
    Log(LogLevel::Info, Concat(pieces...));
}
template <class... Pieces>
void LogWarning(const Pieces&... pieces) {
    Log(LogLevel::Warning, Concat(pieces...));
}
template <class... Pieces>
void LogError(const Pieces&... pieces) {
    Log(LogLevel::Error, Concat(pieces...));
}

// While it lives, messages of all threads are kept here in place of the console. The latest one counts.
class LogCapture {
  public:
    struct Line {
        LogLevel level;
        std::string message;
    };

    LogCapture();
    ~LogCapture();
    LogCapture(const LogCapture&) = delete;
    LogCapture& operator=(const LogCapture&) = delete;

    std::vector<Line> Lines() const;
    // How many lines of this level hold the text.
    int Count(LogLevel level, std::string_view part = {}) const;

  private:
    friend void Log(LogLevel level, std::string_view message);

    std::vector<Line> lines_;
    LogCapture* outer_;
};

}  // namespace engine
