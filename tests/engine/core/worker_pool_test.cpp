/*
 * Checks that pool jobs run in the World of their poster, that a throwing job does not stop the
 * pool, and what the pool's destructor does with jobs running and waiting. Countdown lets the
 * test's thread wait until jobs have reached a certain point.
 */
#include "engine/core/worker_pool.h"

#include <condition_variable>
#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace engine {
namespace {

// Counts down from other threads; waits on this one.
class Countdown {
  public:
    explicit Countdown(int count) : count_(count) {}
    void Done() {
        const std::lock_guard lock(mutex_);
        if (--count_ == 0) reached_.notify_all();
    }
    void Wait() {
        std::unique_lock lock(mutex_);
        // The condition is looked at before sleeping, so a count that reached zero earlier does
        // not block.
        reached_.wait(lock, [&] { return count_ == 0; });
    }

  private:
    std::mutex mutex_;
    std::condition_variable reached_;
    int count_;
};

TEST(WorkerPoolThreads, RunsJobsInTheWorldOfTheirPosterAndOutlivesFailures) {
    const LogCapture log;
    const auto battle = std::make_shared<World>();
    std::atomic<int> in_battle = 0;
    std::atomic<int> in_process = 0;
    // A hundred rounds of three jobs.
    Countdown countdown(300);
    WorkerPool pool(3);
    const auto job = [&] {
        ++(World::Current() == battle.get() ? in_battle : in_process);
        countdown.Done();
    };
    for (int i = 0; i < 100; ++i) {
        pool.Post(job);
        pool.Post([&] {
            countdown.Done();
            throw std::runtime_error("broken job");
        });
        // Begins after two of the round's posts, so only the third job belongs to the battle.
        const WorldScope scope(battle);
        pool.Post(job);
    }
    countdown.Wait();
    EXPECT_EQ(in_battle, 100);
    EXPECT_EQ(in_process, 100);
    // The log line comes after the job's own last word.
    while (log.Count(LogLevel::Error, "broken job") < 100) std::this_thread::yield();
}

TEST(WorkerPoolThreads, EndingWaitsForRunningJobsAndDropsTheRest) {
    std::atomic<int> finished = 0;
    Countdown started(1);
    {
        WorkerPool pool(1);
        // A pool that is ending drops a posted job at once, which leaves kept with one owner.
        // Otherwise the job waits behind the only worker, which is busy asking, and holds a
        // second.
        const auto is_ending = [&pool] {
            const auto kept = std::make_shared<int>();
            pool.Post([kept] {});
            return kept.use_count() == 1;
        };
        pool.Post([&, is_ending] {
            started.Done();
            while (!is_ending()) std::this_thread::yield();
            pool.Post([&] { finished += 100; });
            ++finished;
        });
        pool.Post([&] { finished += 100; });
        // Without this the pool could end before its first job had begun, and drop that one too.
        started.Wait();
    }
    EXPECT_EQ(finished, 1);
}

}  // namespace
}  // namespace engine
