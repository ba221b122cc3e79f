#include "base/thread_worker.h"

#include <gtest/gtest.h>

#include "base/utils.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace tolvi {
namespace {

using Ground = ThreadPoolUtils::Ground;

TEST(ThreadWorkerThreads, MakesPassesInTheWorldOfItsStarterUntilItIsStopped) {
    engine::LogCapture log;
    const auto world = std::make_shared<engine::World>();
    const engine::WorldScope scope(world);
    std::atomic<int> passes{0};
    const auto worker = ThreadPoolUtils::AddThread(
        [&](ThreadWorker& self) {
            EXPECT_EQ(engine::World::Current(), world.get());
            if (++passes == 3) self.RequestStop();
        },
        "Counter", Ground::Foreground);
    worker->WaitForEnd();
    EXPECT_EQ(passes, 3);
    EXPECT_FALSE(worker->is_runing());
    EXPECT_EQ(log.Count(engine::LogLevel::Info, "ADD  THREAD1   name   Counter"), 1);
    EXPECT_EQ(log.Count(engine::LogLevel::Info, "REMOVE  THREAD0   name   Counter"), 1);
}

TEST(ThreadWorkerThreads, EndsWithAFailedPass) {
    engine::LogCapture log;
    const auto worker = ThreadPoolUtils::AddThread([](ThreadWorker&) { throw std::runtime_error("lost"); },
                                                   "", Ground::Background);
    worker->WaitForEnd();
    EXPECT_FALSE(worker->is_runing());
    EXPECT_FALSE(worker->NAME().empty());
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "lost"), 1);
    EXPECT_EQ(ThreadPoolUtils::AddThread(nullptr, "", Ground::Background), nullptr);
}

TEST(ThreadWorkerThreads, OneSwitchEndsThemAll) {
    const auto running = ThreadPoolUtils::AddThread([](ThreadWorker&) {}, "", Ground::Background);
    ThreadPoolUtils::STOP_ALL_THREAD = true;
    running->WaitForEnd();
    ThreadPoolUtils::AddThread([](ThreadWorker&) { ADD_FAILURE(); }, "", Ground::Background)->WaitForEnd();
    ThreadPoolUtils::STOP_ALL_THREAD = false;
}

TEST(Utils, MakesUpNames) {
    const std::string one = Utils::GuidTo16String();
    EXPECT_NE(one, Utils::GuidTo16String());
    EXPECT_LE(one.size(), 16u);
    EXPECT_EQ(one.find_first_not_of("0123456789abcdef"), std::string::npos);
    EXPECT_LE(std::abs(Utils::GetCurrentMillisecond() / 1000 - Utils::GetCurrentSecond()), 1);
}

}  // namespace
}  // namespace tolvi
