/*
 * Crashes child processes on purpose and checks what they tell. EXPECT_EXIT runs its statement in
 * a process of its own, then checks the signal that ended it and matches its error output, so
 * TellOfCrashes has to be called inside that statement.
 */
#include "engine/core/crash.h"

#include <csignal>
#include <fstream>
#include <gmock/gmock.h>
#include <sstream>
#include <thread>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/log_file.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

[[gnu::noinline]] int Recurse(int depth) {
    // The volatile filler makes a frame at least 4 KB, so a million levels need about 4 GB. Adding
    // it after the call keeps the recursion from becoming a loop.
    volatile char filler[4096];
    filler[0] = 1;
    return depth == 0 ? 0 : Recurse(depth - 1) + filler[0];
}

// Inlined, it would have no frame of its own for the trace to name.
[[gnu::noinline]] void CrashHere(const std::string& file) {
    TellOfCrashes();
    const LogFile log(file);
    LogInfo("what came before");
    raise(SIGSEGV);
}

TEST(CrashDeathTest, TellsWhatLedThereAlsoInTheLog) {
    const test::TemporaryFolder folder;
    const std::string file = folder / "log.txt";
    EXPECT_EXIT(CrashHere(file), testing::KilledBySignal(SIGSEGV), "CrashHere");
    std::ostringstream told;
    told << std::ifstream(file).rdbuf();
    EXPECT_THAT(told.str(), testing::ContainsRegex("what came before\ncrash: SIGSEGV .*thread main\n"
                                                   "(.*\n)*.*CrashHere"));
}

TEST(CrashDeathTest, TellsOfAFullStackOnAnyThread) {
    const auto overflow = [] {
        TellOfCrashes();
        std::thread([] {
            BeginThread("deep one");
            Recurse(1'000'000);
        }).join();
    };
    EXPECT_EXIT(overflow(), testing::KilledBySignal(SIGSEGV), "thread deep one\n.*Recurse");
}

TEST(CrashDeathTest, TellsOfWhatNobodyCaught) {
    // An exception that leaves a noexcept function ends in std::terminate. Without that the test
    // framework would catch it first.
    const auto fail = []() noexcept {
        TellOfCrashes();
        Throw(ErrorKind::Format, "no table");
    };
    EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT),
                "nobody caught: no table .format., thrown in tests/engine/core/crash_test.cpp");
}

}  // namespace
}  // namespace engine
