/*
 * Checks what reaches the log file: the form of a line, the levels that let it through, the change
 * to a second file, and lines from several threads at once. Most tests hand a body to Logged,
 * which opens a LogFile around it and returns the text afterwards. LogPace is tested apart from
 * files, with times that the test makes up.
 */
#include "engine/core/log.h"

#include <fstream>
#include <gmock/gmock.h>
#include <map>
#include <sstream>
#include <thread>

#include "engine/core/crash.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/log_file.h"
#include "engine/core/log_pace.h"
#include "tests/support/allocations.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

class LogFiles : public testing::Test {
  protected:
    // Levels hold for the whole process, so a test that changes them would otherwise decide what
    // the next one logs.
    ~LogFiles() override { SetLogLevels("info"); }

    // What a file holds after this.
    std::string Logged(const auto& body, size_t limit = 1 << 20) const {
        {
            // The block ends the LogFile before the text is read back.
            const LogFile file(folder_ / "log.txt", limit);
            body();
        }
        return Read("log.txt");
    }
    std::string Read(std::string_view name) const {
        std::ostringstream text;
        text << std::ifstream(folder_ / name).rdbuf();
        return text.str();
    }

    test::TemporaryFolder folder_;
};

TEST_F(LogFiles, ALineTellsThreadFramePlaceAndLevel) {
    const std::string lines = Logged([] {
        {
            // The frame number stands in the line only while this object lives: the second line
            // has no #812.
            const LogFrame frame(812);
            LogWarning("pad ", 7);
        }
        LogInfo("done");
    });
    EXPECT_THAT(lines, MatchesRegex("[0-9:.]+ main#812 tests/engine/core/log_test.cpp:[0-9]+ warning: pad 7\n"
                                    "[0-9:.]+ main tests/engine/core/log_test.cpp:[0-9]+ info: done\n"));
}

TEST_F(LogFiles, TheInnermostFolderDecides) {
    // A rule counts for whole folder names. The last two match the start of this file's path only
    // as text; if they counted, "wanted" would be held back as below error.
    ASSERT_TRUE(SetLogLevels("error,tests/engine=debug,tests/eng=error,tests/engine/core/log=error"));
    // A refused setting changes nothing, not even by its good parts: the lines below still follow
    // the rules set above. Trace cannot be chosen as a level.
    for (const char* wrong : {"", "loud", "net", "=info", "net=info,", "net=trace"})
        EXPECT_FALSE(SetLogLevels(wrong)) << wrong;
    const std::string lines = Logged([] {
        LogDebug("wanted");
        // No rule names net, so the general level, error, decides: the warning goes and the error
        // stays.
        Log(LogLevel::Warning, {"net/connection.cpp", 1}, {"too little"});
        Log(LogLevel::Error, {"net/connection.cpp", 1}, {"bad enough"});
        // Trace lines are written whatever the levels say.
        Log(LogLevel::Trace, {"events"}, {"always"});
    });
    EXPECT_THAT(lines, AllOf(HasSubstr("wanted"), Not(HasSubstr("too little")), HasSubstr("bad enough"),
                             HasSubstr(" events trace: always\n")));
}

TEST_F(LogFiles, ALineThatIsOffAsksForNoMemory) {
    const int before = test::Allocations();
    // Joining these parts would need memory, so the level has to be asked before any text is made.
    LogDebug("a text that is too long for a small one ", 7, " and ", 2.5);
    EXPECT_EQ(test::Allocations(), before);
}

TEST_F(LogFiles, KeepTheNewestLines) {
    LogInfo("before there is a file");
    // Opening log.txt again moves what the run before left there to log.txt.last.
    Logged([] { LogInfo("last run"); });
    const std::string lines = Logged([] { LogInfo("this run"); });
    EXPECT_THAT(lines, EndsWith("this run\n"));
    EXPECT_THAT(Read("log.txt.last"), EndsWith("last run\n"));

    // The hundred lines take more than 5,000 bytes, and the limit is 2,000 a file. So the file
    // changes on the way, and the two that remain hold between 2,000 and 4,000 bytes, the oldest
    // lines being gone.
    const std::string newest = Logged(
        [] {
            for (int i = 0; i < 100; ++i)
                Log(LogLevel::Trace, CodePlace::Here(), {"line ", std::to_string(i)});
        },
        2'000);
    const std::string both = Read("log.txt.last") + newest;
    EXPECT_THAT(newest, EndsWith("line 99\n"));
    EXPECT_GE(both.size(), 2'000u);
    EXPECT_LE(both.size(), 4'000u);
    // The oldest line that remains is whole, so the change of files falls between lines.
    EXPECT_THAT(both.substr(0, both.find('\n')), MatchesRegex("[0-9:.]+ main .*: line [0-9]+"));
}

TEST_F(LogFiles, AnErrorTellsWhereItWasThrown) {
    // Log place and throw place are both on the next line, so one number serves for both. Nothing
    // may come between these two lines, and the statement may not be broken up.
    const int line = __LINE__ + 1;
    const std::string lines = Logged([] { Guard("loading", [] { Throw(ErrorKind::Format, "no table"); }); });
    EXPECT_THAT(lines, HasSubstr(Concat("log_test.cpp:", line,
                                        " error: loading: no table (format), thrown in "
                                        "tests/engine/core/log_test.cpp:",
                                        line)));
}

TEST(LogPace, LeavesOutWhatOnePlaceRepeats) {
    using std::chrono::milliseconds;
    const CodePlace loud{"net/wire.cpp", 7}, other{"net/wire.cpp", 8};
    const LogPace::Clock::time_point start(milliseconds(5000));
    LogPace pace;
    // Take answers with the number of lines left out before this one, or with nothing if this one
    // is to be left out too.
    for (int i = 0; i < LogPace::most; ++i) EXPECT_EQ(pace.Take(loud, start + milliseconds(i)), 0);
    for (int i = 0; i < 300; ++i) EXPECT_EQ(pace.Take(loud, start + milliseconds(500)), std::nullopt);
    // Another line of the same file has an allowance of its own.
    EXPECT_EQ(pace.Take(other, start + milliseconds(500)), 0);
    EXPECT_EQ(pace.Take(loud, start + milliseconds(1000)), 300) << "it tells how many there were";
    // The 300 are told once; after that the count starts from zero.
    EXPECT_EQ(pace.Take(loud, start + milliseconds(1001)), 0);
}

using LogFilesThreads = LogFiles;

TEST_F(LogFilesThreads, LinesStayWholeAndInOrder) {
    constexpr int count = 500;
    const std::string lines = Logged([] {
        std::vector<std::thread> threads;
        for (const char* name : {"first", "second", "third"}) {
            threads.emplace_back([name] {
                BeginThread(name);
                for (int i = 0; i < count; ++i) Log(LogLevel::Trace, CodePlace::Here(), {std::to_string(i)});
            });
        }
        // Changing the levels meanwhile must neither disturb the writers nor cost a line, as trace
        // lines do not depend on them.
        for (int i = 0; i < count; ++i) SetLogLevels(i % 2 ? "info" : "info,net=debug");
        for (std::thread& thread : threads) thread.join();
    });
    std::map<std::string, int> next;
    std::istringstream text(lines);
    // A line has five words, so one torn or mixed line would shift the words after it. The numbers
    // of a thread must count up from 0, while the threads may mix freely.
    for (std::string time, thread, place, level, number; text >> time >> thread >> place >> level >> number;)
        EXPECT_EQ(number, std::to_string(next[thread]++));
    EXPECT_EQ(next, (std::map<std::string, int>{{"first", count}, {"second", count}, {"third", count}}));
}

}  // namespace
}  // namespace engine
