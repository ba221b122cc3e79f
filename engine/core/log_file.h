#pragma once

#include <array>
#include <cstddef>
#include <string>
#include <string_view>
#include <thread>

namespace engine {

// While it lives, the log is also kept in a file, and a thread of its own writes both the file and the
// console, so that nobody waits for them. A file that is full, or that of the last run, becomes NAME.last in
// place of the one before. One at a time.
class LogFile {
  public:
    explicit LogFile(std::string path, size_t limit = 8 << 20);
    ~LogFile();  // when all is written
    LogFile(const LogFile&) = delete;
    LogFile& operator=(const LogFile&) = delete;

  private:
    void Begin();
    void Keep(std::string_view lines);
    void Run();

    const std::string path_;
    const size_t limit_;
    size_t size_ = 0;
    std::thread thread_;
};

// For handlers of crashes: these neither allocate nor lock.

// What lines tell of this thread, such as "BattleSyncFrame#812".
std::array<char, 32> ThreadInLog();
// Waits until what was logged before is written, but no longer than a second.
void AwaitLog();
// To the console and the file.
void WriteToLog(std::string_view text);

}  // namespace engine
