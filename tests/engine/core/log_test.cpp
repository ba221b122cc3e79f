#include "engine/core/log.h"

#include <fstream>
#include <gmock/gmock.h>
#include <sstream>

#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "tests/support/temporary_folder.h"

namespace {

using namespace engine;
using testing::AllOf;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

class LogFiles : public testing::Test {
  protected:
    LogFiles() { LogToFile(folder_ / "log.txt"); }
    ~LogFiles() override {
        SetLogLevels("info");
        LogToFile("");
    }
    std::string Read(std::string_view name = "log.txt") const {
        std::ostringstream text;
        text << std::ifstream(folder_ / name).rdbuf();
        return text.str();
    }

    test::TemporaryFolder folder_;
};

TEST_F(LogFiles, ALineTellsThreadFrameAndPlace) {
    {
        const LogFrame frame(812);
        LogWarning("pad ", 7);
    }
    LogInfo("done");
    EXPECT_THAT(Read(), testing::MatchesRegex(
                            "[0-9:.]+ main#812 tests/engine/core/log_test.cpp:[0-9]+: warning: pad 7\n"
                            "[0-9:.]+ main tests/engine/core/log_test.cpp:[0-9]+: done\n"));
}

TEST_F(LogFiles, TheInnermostFolderDecides) {
    ASSERT_TRUE(SetLogLevels("error,tests/engine=info,tests/eng=error,tests/engine/core/log=error"));
    LogInfo("wanted");
    Log(LogLevel::Warning, "too little", {"net/connection.cpp", 1});
    Log(LogLevel::Error, "bad enough", {"net/connection.cpp", 1});
    EXPECT_THAT(Read(), AllOf(HasSubstr("wanted"), Not(HasSubstr("too little")), HasSubstr("bad enough")));
    for (const char* wrong : {"", "loud", "net", "=info", "net=info,"})
        EXPECT_FALSE(SetLogLevels(wrong)) << wrong;
    EXPECT_TRUE(LogAsksFor("tests/engine", LogLevel::Info)) << "wrong ones change nothing";
}

TEST_F(LogFiles, KeepTheNewestLinesAndTheLastRun) {
    LogInfo("last run");
    LogToFile(folder_ / "log.txt", 2'000);
    for (int i = 0; i < 100; ++i) LogInfo("line ", i);
    const std::string text = Read();
    EXPECT_LE(text.size(), 2'000u);
    EXPECT_GE(text.size(), 800u);
    EXPECT_THAT(text.substr(0, text.find('\n')), testing::ContainsRegex("^[0-9:.]+ main .*: line [0-9]+$"));
    EXPECT_THAT(text, EndsWith("line 99\n"));
    EXPECT_THAT(Read("log_last.txt"), EndsWith("last run\n"));
}

TEST_F(LogFiles, AnErrorTellsWhereItWasThrown) {
    const int line = __LINE__ + 1;
    Guard("loading", [] { Throw(ErrorKind::Format, "no table"); });
    EXPECT_THAT(Read(), HasSubstr(Concat("log_test.cpp:", line,
                                         ": error: loading: no table (format, thrown in "
                                         "tests/engine/core/log_test.cpp:",
                                         line, ")")));
}

}  // namespace
