#include "engine/core/log.h"

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <mutex>
#include <pthread.h>
#include <unistd.h>
#include <utility>

namespace engine {

namespace {

std::mutex log_mutex;
LogCapture* capture = nullptr;
constinit thread_local int frame_of_battle = -1;

constexpr std::string_view level_names[] = {"info", "warning", "error", "trace"};

struct Switch {
    std::string folder;  // none for all
    LogLevel least;
};
std::vector<Switch>& Switches() {
    static auto& switches = *new std::vector<Switch>;  // what is destroyed at the end logs, too
    return switches;
}

bool IsInside(std::string_view file, std::string_view folder) {
    return folder.empty() ||
           (file.starts_with(folder) && (file.size() == folder.size() || file[folder.size()] == '/'));
}

const Switch* SwitchOf(std::string_view file) {
    const Switch* innermost = nullptr;
    for (const Switch& row : Switches()) {
        if (IsInside(file, row.folder) && (!innermost || row.folder.size() >= innermost->folder.size()))
            innermost = &row;
    }
    return innermost;
}

std::string LineOf(LogLevel level, std::string_view message, CodePlace place) {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm local;
    localtime_r(&now.tv_sec, &local);
    char time[16];
    std::snprintf(time, sizeof time, "%02d:%02d:%02d.%03d", local.tm_hour % 100u, local.tm_min, local.tm_sec,
                  static_cast<int>(now.tv_nsec / 1'000'000));
    std::string line = Concat(time, ' ', ThreadInLog().data(), ' ');
    if (level == LogLevel::Trace) return Concat(line, message, '\n');
    line += Concat(place.Text(), ": ");
    if (level != LogLevel::Info) line += Concat(level_names[static_cast<size_t>(level)], ": ");
    return Concat(line, message, '\n');
}

class LogFile {
  public:
    void Open(const std::string& path, size_t limit) {
        if (file_ >= 0) close(file_.exchange(-1));
        if (path.empty()) return;
        std::rename(path.c_str(), Concat(path.substr(0, path.rfind('.')), "_last.txt").c_str());
        file_ = open(path.c_str(), O_RDWR | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
        size_ = 0;
        limit_ = limit;
    }

    // At once, so that nothing is lost when the process ends.
    void Write(std::string_view line) {
        if (file_ < 0) return;
        if (size_ + line.size() > limit_) DropOlderHalf();
        Append(line);
    }

    int Descriptor() const { return file_; }

  private:
    void DropOlderHalf() {
        std::string newer(std::min(size_, limit_ / 2), '\0');
        const ssize_t count =
            pread(file_, newer.data(), newer.size(), static_cast<off_t>(size_ - newer.size()));
        newer.resize(static_cast<size_t>(std::max<ssize_t>(count, 0)));
        newer.erase(0, newer.find('\n') + 1);
        if (ftruncate(file_, 0) != 0) return;
        lseek(file_, 0, SEEK_SET);
        size_ = 0;
        Append(newer);
    }

    void Append(std::string_view text) {
        const ssize_t written = write(file_, text.data(), text.size());
        if (written > 0) size_ += static_cast<size_t>(written);
    }

    std::atomic<int> file_ = -1;
    size_t size_ = 0;
    size_t limit_ = 0;
};
LogFile log_file;

}  // namespace

void Log(LogLevel level, std::string_view message, CodePlace place) {
    const std::lock_guard lock(log_mutex);
    if (capture) {
        capture->lines_.push_back({level, std::string(message)});
        return;
    }
    const Switch* const row = SwitchOf(place.File());
    if (row && level < row->least) return;
    const std::string line = LineOf(level, message, place);
    std::fwrite(line.data(), 1, line.size(), stderr);
    log_file.Write(line);
}

bool SetLogLevels(std::string_view levels) {
    std::vector<Switch> switches;
    for (size_t start = 0; start <= levels.size();) {
        const size_t end = std::min(levels.find(',', start), levels.size());
        const std::string_view word = levels.substr(start, end - start);
        const size_t equals = word.find('=');
        const std::string_view folder = equals == word.npos ? "" : word.substr(0, equals);
        const auto level = std::ranges::find(level_names, word.substr(equals + 1));  // npos + 1 is 0
        if (level == std::end(level_names) || equals == 0) return false;
        switches.push_back({std::string(folder), static_cast<LogLevel>(level - level_names)});
        start = end + 1;
    }
    const std::lock_guard lock(log_mutex);
    Switches() = std::move(switches);
    return true;
}

bool LogAsksFor(std::string_view folder, LogLevel level) {
    const std::lock_guard lock(log_mutex);
    const Switch* const row = SwitchOf(folder);
    return row && row->least <= level;
}

void LogToFile(const std::string& path, size_t limit) {
    const std::lock_guard lock(log_mutex);
    log_file.Open(path, limit);
}

LogFrame::LogFrame(int frame) : outer_(std::exchange(frame_of_battle, frame)) {}

LogFrame::~LogFrame() {
    frame_of_battle = outer_;
}

std::array<char, 32> ThreadInLog() {
    std::array<char, 32> name{"main"};
    if (gettid() != getpid()) pthread_getname_np(pthread_self(), name.data(), name.size());
    if (frame_of_battle >= 0) {
        const size_t size = std::strlen(name.data());
        std::snprintf(name.data() + size, name.size() - size, "#%d", frame_of_battle);
    }
    return name;
}

int LogFileDescriptor() {
    return log_file.Descriptor();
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
