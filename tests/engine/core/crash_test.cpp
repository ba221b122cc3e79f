#include "engine/core/crash.h"

#include <csignal>
#include <gtest/gtest.h>
#include <thread>

#include "engine/core/error.h"

namespace {

using namespace engine;

[[gnu::noinline]] int Recurse(int depth) {
    volatile char filler[4096];
    filler[0] = 1;
    return depth == 0 ? 0 : Recurse(depth - 1) + filler[0];
}

void CrashHere(int signal) {
    TellOfCrashes();
    raise(signal);
}

TEST(CrashDeathTest, TellsWhatLeadsThere) {
    EXPECT_EXIT(CrashHere(SIGSEGV), testing::KilledBySignal(SIGSEGV),
                "crash: SIGSEGV .*thread main\n(.*\n)*.*CrashHere.*crash_test.cpp:[0-9]+");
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
    const auto fail = []() noexcept {
        TellOfCrashes();
        Throw(ErrorKind::Format, "no table");
    };
    EXPECT_EXIT(fail(), testing::KilledBySignal(SIGABRT),
                "nobody caught: no table .format, thrown in tests/engine/core/crash_test.cpp");
}

}  // namespace
