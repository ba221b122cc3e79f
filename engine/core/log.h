#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/code_place.h"
#include "engine/core/text.h"

namespace engine {

enum class LogLevel {
    Debug,  // written only where it is asked for
    Info,
    Warning,
    Error,
    Trace,  // the lines of --trace: always written
};

// One line, from any thread. It tells the time, the thread, the frame of its battle, the place and the level:
//
//     17:31:02.518 BattleSyncFrame#812 battle/commands/hero_field.cpp:57 warning: no such pad
//
// What the same place says more than some 20 times a second is left out, unless it's for debugging.
//
// Never log a password, a token or a key.
void Log(LogLevel level, CodePlace place, std::initializer_list<std::string_view> pieces);

// The first piece of a message also knows where the message is logged.
struct LogPiece {
    template <class T>
    LogPiece(const T& value, CodePlace here = CodePlace::Here()) : piece(value), place(here) {}

    TextPiece piece;
    CodePlace place;
};

// The pieces are put together only when the line is wanted.
template <class... Pieces>
void LogDebug(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Debug, first.place, {first.piece.Text(), TextPiece(pieces).Text()...});
}
template <class... Pieces>
void LogInfo(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Info, first.place, {first.piece.Text(), TextPiece(pieces).Text()...});
}
template <class... Pieces>
void LogWarning(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Warning, first.place, {first.piece.Text(), TextPiece(pieces).Text()...});
}
template <class... Pieces>
void LogError(const LogPiece& first, const Pieces&... pieces) {
    Log(LogLevel::Error, first.place, {first.piece.Text(), TextPiece(pieces).Text()...});
}

// The least level that is written, for all code and for single folders: "warning,net=debug". The innermost
// folder counts, and without any it is info. False, and nothing changes, when that can't be understood.
bool SetLogLevels(std::string_view levels);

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

// While it lives, messages of all threads are kept here in place of the console and the file. The latest one
// counts.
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
    // How many messages of this level contain the text.
    int Count(LogLevel level, std::string_view part = {}) const;

  private:
    friend void Log(LogLevel level, CodePlace place, std::initializer_list<std::string_view> pieces);

    std::vector<Line> lines_;
    LogCapture* outer_;
};

}  // namespace engine
