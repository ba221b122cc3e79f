#include "engine/core/log.h"

#include <cstdio>
#include <mutex>

namespace engine {

namespace {

std::mutex log_mutex;
LogCapture* capture = nullptr;

}  // namespace

void Log(LogLevel level, std::string_view message) {
    static constexpr std::string_view marks[] = {"", "warning: ", "error: "};
    const std::lock_guard lock(log_mutex);
    if (capture) {
        capture->lines_.push_back({level, std::string(message)});
        return;
    }
    const std::string line = Concat(marks[static_cast<int>(level)], message, '\n');
    std::fwrite(line.data(), 1, line.size(), stderr);
}

LogCapture::LogCapture() {
    const std::lock_guard lock(log_mutex);
    outer_ = capture;
    capture = this;
}

LogCapture::~LogCapture() {
    const std::lock_guard lock(log_mutex);
    capture = outer_;
}

std::vector<LogCapture::Line> LogCapture::Lines() const {
    const std::lock_guard lock(log_mutex);
    return lines_;
}

int LogCapture::Count(LogLevel level, std::string_view part) const {
    const std::lock_guard lock(log_mutex);
    int count = 0;
    for (const Line& line : lines_) {
        if (line.level == level && line.message.find(part) != std::string::npos) ++count;
    }
    return count;
}

}  // namespace engine
