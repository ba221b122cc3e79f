#pragma once

#include <string_view>

#include "engine/core/log.h"

namespace tolvi {

// Each message is one line of the log, as it stands, from any thread.
class DebugLogger {
  public:
    static void Log(std::string_view message, engine::CodePlace place = engine::CodePlace::Here()) {
        engine::Log(engine::LogLevel::Info, place, {message});
    }
    static void LogWarning(std::string_view message, engine::CodePlace place = engine::CodePlace::Here()) {
        engine::Log(engine::LogLevel::Warning, place, {message});
    }
    static void LogError(std::string_view message, engine::CodePlace place = engine::CodePlace::Here()) {
        engine::Log(engine::LogLevel::Error, place, {message});
    }
};

}  // namespace tolvi
