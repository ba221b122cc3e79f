/*
 * Carries messages from any thread to the console and the log file. Log drops what the levels
 * don't want, gives the rest to a capture if there is one, and otherwise limits the pace and
 * passes a finished line to Put. Put writes to the console itself, or queues the line while a
 * LogFile lives, whose thread then writes whole batches in Run. One mutex guards the capture, the
 * pace and the queue. The file descriptor and is_behind are atomic, so that handlers of crashes
 * can read them without that lock.
 */
#include "engine/core/log.h"

#include <algorithm>
#include <array>
#include <atomic>
#include <cerrno>
#include <condition_variable>
#include <cstdio>
#include <cstring>
#include <ctime>
#include <fcntl.h>
#include <mutex>
#include <optional>
#include <pthread.h>
#include <span>
#include <unistd.h>
#include <utility>

#include "engine/core/crash.h"
#include "engine/core/log_file.h"
#include "engine/core/log_pace.h"

namespace engine {

namespace {

// In the order of LogLevel: LineOf uses the level as an index, and SetLogLevels turns an index
// back into a level.
constexpr std::string_view level_names[] = {"debug", "info", "warning", "error", "trace"};
constinit thread_local int frame_of_battle = -1;

// ---- what is wanted

// Tables never change. A new one keeps the one before for threads that still read it.
struct LogSwitches {
    struct Row {
        std::string folder;  // none for all
        LogLevel least;
    };
    std::vector<Row> rows;
    const LogSwitches* before;
};
constinit std::atomic<const LogSwitches*> switches = nullptr;

// The slash keeps whole folder names apart: "net" holds "net/a.cpp" but not "network/a.cpp".
bool IsInside(std::string_view file, std::string_view folder) {
    return folder.empty() || (file.starts_with(folder) && file.substr(folder.size()).starts_with('/'));
}

// The longest folder that holds the file decides, and of two equally long ones the later row. With
// "warning,net=debug", net/a.cpp writes from debug on and everything else from warning on. Trace
// is the highest level and SetLogLevels accepts none above error, so it passes every table.
bool IsWanted(LogLevel level, std::string_view file) {
    LogLevel least = LogLevel::Info;
    const LogSwitches* const now = switches;
    size_t innermost = 0;
    for (const LogSwitches::Row& row : now ? std::span(now->rows) : std::span<const LogSwitches::Row>()) {
        if (row.folder.size() < innermost || !IsInside(file, row.folder)) continue;
        innermost = row.folder.size();
        least = row.least;
    }
    return level >= least;
}

// ---- where it goes

constexpr size_t most_waiting = 1 << 20;
// -1 while no file is open.
constinit std::atomic<int> log_file = -1;
constinit std::atomic<bool> is_behind = false;  // lines wait to be written

struct LogOutput {
    std::mutex mutex;
    LogCapture* capture = nullptr;
    LogPace pace;

    // For the thread of a LogFile. Without one, whoever logs writes to the console.
    bool has_file = false;
    std::condition_variable changed;
    std::string waiting;
    size_t left_out = 0;  // lines

    // Beyond 1 MiB of waiting text, lines are counted instead of kept, so that a slow disk can't
    // make memory grow without end. Run reports the count.
    void Put(std::string_view line) {
        const std::lock_guard lock(mutex);
        if (!has_file) {
            std::fwrite(line.data(), 1, line.size(), stderr);
        } else if (waiting.size() + line.size() > most_waiting) {
            ++left_out;
        } else {
            waiting += line;
            is_behind = true;
            changed.notify_one();
        }
    }
};
LogOutput& Output() {
    static LogOutput& output = *new LogOutput;  // what is destroyed at the end logs, too
    return output;
}

std::string LineOf(LogLevel level, CodePlace place, std::string_view message) {
    timespec now;
    clock_gettime(CLOCK_REALTIME, &now);
    tm local;
    localtime_r(&now.tv_sec, &local);
    std::array<char, 32> time;
    const size_t size = std::strftime(time.data(), time.size(), "%T", &local);
    // "%T" gives eight characters, such as 17:31:02, and the milliseconds overwrite its ending
    // zero: 518,000,000 ns become ".518".
    std::snprintf(time.data() + size, time.size() - size, ".%03d", static_cast<int>(now.tv_nsec / 1'000'000));
    return Concat(time.data(), ' ', ThreadInLog().data(), ' ', place.Text(), ' ',
                  level_names[static_cast<size_t>(level)], ": ", message, '\n');
}

// Goes on after a partial write and tries again after a signal, when -1 counts as 0 bytes written.
// Any other failure drops the rest of the text, as there is nowhere to report it.
void WriteAll(int file, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = write(file, text.data(), text.size());
        if (written < 0 && errno != EINTR) return;
        text.remove_prefix(static_cast<size_t>(std::max<ssize_t>(written, 0)));
    }
}

}  // namespace

void Log(LogLevel level, CodePlace place, std::initializer_list<std::string_view> pieces) {
    if (!IsWanted(level, place.File())) return;
    std::string message = ConcatPieces(pieces);
    LogOutput& output = Output();
    {
        const std::lock_guard lock(output.mutex);
        // Captured messages skip the pace, so a capture sees repeated ones in full.
        if (output.capture) {
            output.capture->lines_.push_back({level, std::move(message)});
            return;
        }
        if (level != LogLevel::Debug && level != LogLevel::Trace) {  // somebody has asked for all of these
            const std::optional<int> left_out = output.pace.Take(place, LogPace::Clock::now());
            if (!left_out) return;
            // After 25 lines of one place within a second, five were left out, and its next line
            // in a later second says so.
            if (*left_out > 0) message += Concat(" (and ", *left_out, " more of this line before it)");
        }
    }
    // After the lock is released, as Put takes the same mutex.
    output.Put(LineOf(level, place, message));
}

bool SetLogLevels(std::string_view levels) {
    std::vector<LogSwitches::Row> rows;
    // Up to and including the size, so that a comma at the end yields an empty word, which is
    // refused.
    for (size_t start = 0; start <= levels.size();) {
        const size_t end = std::min(levels.find(',', start), levels.size());
        const std::string_view word = levels.substr(start, end - start);
        const size_t equals = word.find('=');
        const std::string_view folder = equals == word.npos ? "" : word.substr(0, equals);
        const auto level = std::ranges::find(level_names, word.substr(equals + 1));  // npos + 1 is 0
        const auto least = static_cast<LogLevel>(level - level_names);
        // An unknown name has index 5 and trace has 4, both above error with 3, so one compare
        // refuses both. The other half refuses "=debug", which lacks its folder.
        if (least > LogLevel::Error || equals == 0) return false;
        rows.push_back({std::string(folder), least});
        start = end + 1;
    }
    // Only now, when every word was understood, do other threads see the new levels.
    switches = new LogSwitches{std::move(rows), switches};
    return true;
}

// ---- files

LogFile::LogFile(std::string path, size_t limit) : path_(std::move(path)), limit_(limit) {
    Begin();
    LogOutput& output = Output();
    {
        const std::lock_guard lock(output.mutex);
        output.has_file = true;
    }
    thread_ = std::thread([this] { Run(); });
    // Without a file the thread still serves the console, where this warning goes.
    if (log_file < 0) LogWarning("this run has no log file: cannot write ", path_);
}

// Run writes what still waits before it returns, and the descriptor is closed only after the join
// because Run uses it until then.
LogFile::~LogFile() {
    LogOutput& output = Output();
    {
        const std::lock_guard lock(output.mutex);
        output.has_file = false;
        output.changed.notify_one();
    }
    thread_.join();
    if (log_file >= 0) close(log_file.exchange(-1));
}

// The old file is renamed first, so that open creates a new one under the same path. The old
// descriptor is closed after the exchange, when log_file no longer names it.
void LogFile::Begin() {
    std::rename(path_.c_str(), Concat(path_, ".last").c_str());
    const int before =
        log_file.exchange(open(path_.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600));
    if (before >= 0) close(before);
    size_ = 0;
}

// Each line must end with a newline, or `end` would be 0 and the loop would stand still. Files
// change only between lines: with a limit of 100 and 90 written, a line of 20 starts a new file. A
// line longer than the limit still goes into an empty one.
void LogFile::Keep(std::string_view lines) {
    while (!lines.empty()) {
        const size_t end = lines.find('\n') + 1;
        if (size_ > 0 && size_ + end > limit_) Begin();
        WriteAll(log_file, lines.substr(0, end));
        size_ += end;
        lines.remove_prefix(end);
    }
}

void LogFile::Run() {
    BeginThread("log");
    LogOutput& output = Output();
    std::string lines;  // changes places with those that wait, so that neither has to grow again
    std::unique_lock lock(output.mutex);
    while (true) {
        output.changed.wait(lock, [&] { return !output.waiting.empty() || !output.has_file; });
        // Awake with nothing waiting means that has_file is false, so the end comes only after the
        // last line.
        if (output.waiting.empty()) return;
        lines.clear();
        lines.swap(output.waiting);
        const size_t left_out = std::exchange(output.left_out, 0);
        // Writing happens without the lock, so that threads can go on logging meanwhile.
        lock.unlock();
        if (left_out > 0) lines += Concat("... and ", left_out, " lines that were too many at once\n");
        WriteAll(STDERR_FILENO, lines);
        Keep(lines);
        lock.lock();
        // Lines may have come in during the write. Cleared no earlier, since AwaitLog takes false
        // to mean written.
        is_behind = !output.waiting.empty();
    }
}

// ---- crashes

std::array<char, 32> ThreadInLog() {
    std::array<char, 32> name{"main"};
    // On Linux only the main thread has the id of the process.
    if (gettid() != getpid()) pthread_getname_np(pthread_self(), name.data(), name.size());
    if (frame_of_battle >= 0) {
        const size_t size = std::strlen(name.data());
        std::snprintf(name.data() + size, name.size() - size, "#%d", frame_of_battle);
    }
    return name;
}

// Looks at the atomic 100 times, 10 ms apart, instead of locking, since the crashed thread may
// itself hold the mutex.
void AwaitLog() {
    const timespec step{0, 10'000'000};
    for (int i = 0; i < 100 && is_behind; ++i) nanosleep(&step, nullptr);
}

// Straight to both descriptors, past levels, capture, pace and queue. Call AwaitLog first to keep
// the order of lines.
void WriteToLog(std::string_view text) {
    WriteAll(STDERR_FILENO, text);
    if (log_file >= 0) WriteAll(log_file, text);
}

// ---- frames and captures

LogFrame::LogFrame(int frame) : outer_(std::exchange(frame_of_battle, frame)) {}

LogFrame::~LogFrame() {
    frame_of_battle = outer_;
}

LogCapture::LogCapture() {
    const std::lock_guard lock(Output().mutex);
    outer_ = Output().capture;
    Output().capture = this;
}

// Captures nest, so they must end in the reverse order of their beginning.
LogCapture::~LogCapture() {
    const std::lock_guard lock(Output().mutex);
    Output().capture = outer_;
}

// A copy, because other threads may add lines while the caller reads.
std::vector<LogCapture::Line> LogCapture::Lines() const {
    const std::lock_guard lock(Output().mutex);
    return lines_;
}

// An empty part is found in every message, so by default this counts all lines of the level.
int LogCapture::Count(LogLevel level, std::string_view part) const {
    const std::lock_guard lock(Output().mutex);
    int count = 0;
    for (const Line& line : lines_) {
        if (line.level == level && line.message.find(part) != std::string::npos) ++count;
    }
    return count;
}

}  // namespace engine
