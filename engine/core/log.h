#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/code_place.h"
#include "engine/core/text.h"

namespace engine {

enum class LogLevel {
    Info,
    Warning,
    Error,
    Trace,  // was asked for, so it is always written, and comes from no place in particular
};

// Writes the message exactly, one whole line, from any thread. Never log a password, a token or a key.
// 17:31:02.518 BattleSyncFrame#812 battle/commands/hero_field.cpp:57: warning: no such pad
void Log(LogLevel level, std::string_view message, CodePlace place = CodePlace::Here());

// The first piece of a message also knows where the message is logged.
struct LogPiece {
    template <class T>
    LogPiece(const T& value, CodePlace here = CodePlace::Here()) : piece(value), place(here) {}

    TextPiece piece;
    CodePlace place;
};

template <class... Pieces>
void LogInfo(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Info, Concat(first.piece.Text(), pieces...), first.place);
}
template <class... Pieces>
void LogWarning(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Warning, Concat(first.piece.Text(), pieces...), first.place);
}
template <class... Pieces>
void LogError(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Error, Concat(first.piece.Text(), pieces...), first.place);
}

// The least level that is written, for all messages and for those of some folders:
// "warning,battle/loop=info". The innermost folder counts. False, and nothing changes, when that can't be
// understood.
bool SetLogLevels(std::string_view levels);
// Whether these switches name the folder, or one around it, and want messages of this level: for what costs
// time.
bool LogAsksFor(std::string_view folder, LogLevel level);

// From now on also writes to this file, which keeps the newest lines when it gets too large. That of the last
// run is called log_last.txt instead of log.txt.
void LogToFile(const std::string& path, size_t limit = 8 << 20);

// While it lives, lines of this thread tell which frame of a battle it plays.
class LogFrame {
  public:
    explicit LogFrame(int frame);
    ~LogFrame();
    LogFrame(const LogFrame&) = delete;
    LogFrame& operator=(const LogFrame&) = delete;

  private:
    int outer_;
};

// For the handler of crashes: what lines tell of this thread, such as "main#812", and the file or -1.
std::array<char, 32> ThreadInLog();
int LogFileDescriptor();

// While it lives, messages of all threads are kept here in place of the console and the file, whatever the
// levels. The latest one counts.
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
    friend void Log(LogLevel level, std::string_view message, CodePlace place);

    std::vector<Line> lines_;
    LogCapture* outer_;
};

}  // namespace engine
