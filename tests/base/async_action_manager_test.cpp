#include "base/async_action_manager.h"

#include <gtest/gtest.h>
#include <thread>

#include "engine/core/log.h"

namespace tolvi {
namespace {

struct Job : AsyncInstance {
    Job(std::string name, int updates, std::string& done)
        : name(std::move(name)), updates(updates), done(done) {}
    void Init() override { done += name + ".init "; }
    bool IsFinish() override { return updates == 0; }
    void Clear() override { done += name + ".clear "; }
    void Update() override {
        done += name + ".update ";
        if (--updates < 0) throw std::runtime_error(name + " is broken");
    }

    std::string name;
    int updates;  // before it has finished; below 0 the first one fails
    std::string& done;
};

class AsyncActionManagerTest : public ::testing::Test {
  protected:
    std::string Take() { return std::exchange(done, ""); }

    std::string done;
    AsyncActionManager actions;
};

TEST_F(AsyncActionManagerTest, RunsActionsThenJobsAndOutlivesFailures) {
    engine::LogCapture log;
    actions.Init();
    actions.DoAsyncAction([&] {
        done += "first ";
        actions.AddAsyncInstance(std::make_shared<Job>("a", 1, done));
        actions.AddAsyncInstance(std::make_shared<Job>("broken", -1, done));
        actions.AddAsyncInstance(std::make_shared<Job>("short", 0, done));
        actions.DoAsyncAction([&] { done += "nested "; });
        throw std::runtime_error("broken action");
    });
    actions.DoAsyncAction([&] { done += "second "; });
    EXPECT_EQ(Take(), "");
    actions.MainThreadUpdate();
    EXPECT_EQ(
        Take(),
        "first second nested a.init broken.init short.init a.update broken.update broken.clear short.clear ");
    actions.MainThreadUpdate();
    EXPECT_EQ(Take(), "a.clear ");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
}

TEST_F(AsyncActionManagerTest, NothingOfOneBattleRunsInTheNext) {
    const auto hand_over = [&](const char* name) {
        actions.AddAsyncInstance(std::make_shared<Job>(name, 9, done));
        actions.DoAsyncAction([&] { done += "action "; });
    };
    hand_over("early");
    actions.Init();
    hand_over("a");
    actions.MainThreadUpdate();
    hand_over("b");
    Take();
    actions.Clear();
    EXPECT_EQ(Take(), "a.clear ");
    hand_over("late");
    actions.MainThreadUpdate();
    actions.Init();
    actions.MainThreadUpdate();
    EXPECT_EQ(Take(), "");
}

TEST(AsyncActionManager, RunsWorkInItsOwnWorldWhoeverPumps) {
    const auto world = std::make_shared<engine::World>();
    AsyncActionManager* actions = nullptr;
    const engine::World* seen = nullptr;
    {
        const engine::WorldScope scope(world);
        actions = &AsyncActionManager::Instance();
        actions->Init();
        actions->DoAsyncAction([&] { seen = engine::World::Current(); });
    }
    actions->MainThreadUpdate();
    EXPECT_EQ(seen, world.get());
    EXPECT_EQ(engine::World::Current(), nullptr);
}

TEST(AsyncActionManagerThreads, KeepsTheOrderOfEachThread) {
    AsyncActionManager actions;
    actions.Init();
    int last[3] = {-1, -1, -1};
    std::vector<std::thread> threads;
    std::atomic<int> working{3};
    for (int thread = 0; thread < 3; ++thread) {
        threads.emplace_back([&, thread] {
            for (int i = 0; i < 2000; ++i) {
                actions.DoAsyncAction([&, thread, i] { EXPECT_EQ(++last[thread], i); });
            }
            --working;
        });
    }
    while (working > 0) actions.MainThreadUpdate();
    for (std::thread& thread : threads) thread.join();
    actions.MainThreadUpdate();
    for (const int count : last) EXPECT_EQ(count, 1999);
}

}  // namespace
}  // namespace tolvi
