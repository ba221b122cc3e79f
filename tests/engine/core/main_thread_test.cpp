/*
 * Checks the queue that carries work to the main thread: Post adds an item from any thread, and
 * Pump runs on the main thread what was waiting. The tests cover the order, the World an item runs
 * in, and items that post, pump, clear or throw themselves. The queue belongs to the process, so
 * the fixture claims the test's thread as the main one and empties the queue before and after.
 */
#include "engine/core/main_thread.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {
namespace {

struct MainThreadThreads : testing::Test {
    MainThreadThreads() {
        MainThread::Claim();
        MainThread::Clear();
    }
    ~MainThreadThreads() override { MainThread::Clear(); }
};

TEST_F(MainThreadThreads, RunsWorkOfOtherThreadsInOrderOnTheMainThread) {
    constexpr int posters = 4;
    constexpr int items = 2000;
    std::vector<int> next(posters);
    int wrong = 0;
    std::vector<std::thread> threads;
    for (int poster = 0; poster < posters; ++poster) {
        threads.emplace_back([&, poster] {
            EXPECT_FALSE(MainThread::IsCurrent());
            for (int i = 0; i < items; ++i) {
                // The counters need no lock, since the items run on the main thread and not on the
                // poster's. A wrong thread or an item out of turn adds 1 to wrong.
                MainThread::Post(
                    [&, poster, i] { wrong += next[poster]++ != i || !MainThread::IsCurrent(); });
            }
        });
    }
    // These pumps race with the posters. The one after the joins gets whatever is left.
    for (int pump = 0; pump < 100; ++pump) MainThread::Pump();
    for (std::thread& thread : threads) thread.join();
    MainThread::Pump();
    EXPECT_EQ(next, std::vector<int>(posters, items));
    EXPECT_EQ(wrong, 0);
}

TEST_F(MainThreadThreads, RunsEachItemInTheWorldOfItsPoster) {
    const auto battle = std::make_shared<World>();
    World* seen = nullptr;
    World* seen_at_end = nullptr;
    std::thread([&] {
        const WorldScope scope(battle);
        // A shared_ptr runs its deleter even for a null pointer. The last copy lives in the posted
        // item, so this tells which World is current when the item itself is destroyed.
        const std::shared_ptr<void> captured(nullptr, [&](void*) { seen_at_end = World::Current(); });
        MainThread::Post([&, captured] { seen = World::Current(); });
    }).join();
    MainThread::Pump();
    EXPECT_EQ(seen, battle.get());
    EXPECT_EQ(seen_at_end, battle.get());
    EXPECT_EQ(World::Current(), nullptr);
}

TEST_F(MainThreadThreads, APumpLeavesWhatIsPostedDuringIt) {
    std::string order;
    MainThread::Post([&] {
        order += 'a';
        MainThread::Post([&] { order += 'c'; });
    });
    MainThread::Post([&] { order += 'b'; });
    MainThread::Pump();
    EXPECT_EQ(order, "ab");
    MainThread::Pump();
    EXPECT_EQ(order, "abc");
}

TEST_F(MainThreadThreads, ItemsMayPumpClearAndFail) {
    const LogCapture log;
    std::string order;
    MainThread::Post([&] {
        order += 'a';
        // The inner Pump goes on with the batch of the outer one: b runs between a and c, and its
        // exception is logged without reaching this item.
        MainThread::Pump();
        order += 'c';
    });
    MainThread::Post([&] {
        order += 'b';
        throw std::runtime_error("broken item");
    });
    MainThread::Pump();
    EXPECT_EQ(order, "abc");
    EXPECT_EQ(log.Count(LogLevel::Error, "broken item"), 1);

    // Clear also drops what the running Pump has still before it. The second Pump shows that it
    // was not merely put off.
    MainThread::Post([&] { MainThread::Clear(); });
    MainThread::Post([&] { order += "dropped"; });
    MainThread::Pump();
    MainThread::Pump();
    EXPECT_EQ(order, "abc");
}

}  // namespace
}  // namespace engine
