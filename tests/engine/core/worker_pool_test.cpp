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
        const WorldScope scope(battle);
        pool.Post(job);
    }
    countdown.Wait();
    EXPECT_EQ(in_battle, 100);
    EXPECT_EQ(in_process, 100);
    // The log line comes after the job's own last word.
    while (log.Count(LogLevel::Error, "broken job") < 100) std::this_thread::yield();
}

TEST(WorkerPoolThreads, PartsCoverEveryItemOnce) {
    const auto battle = std::make_shared<World>();
    const WorldScope scope(battle);
    WorkerPool pool(3);
    struct Case {
        size_t count, part;
    };
    for (const auto [count, part] : {Case{0, 1},
                                     {1, 1},
                                     {1, 5},
                                     {7, 3},
                                     {9, 3},
                                     {1000, 1},
                                     {1000, 999},
                                     {5, std::numeric_limits<size_t>::max()}}) {
        std::vector<int> visits(count);
        std::atomic<int> elsewhere = 0;
        pool.ForEachPart(count, part, [&](size_t begin, size_t end) {
            for (size_t i = begin; i < end; ++i) ++visits[i];
            elsewhere += World::Current() != battle.get();
        });
        EXPECT_EQ(visits, std::vector<int>(count, 1)) << count << " by " << part;
        EXPECT_EQ(elsewhere, 0);
    }
    EXPECT_THROW(pool.ForEachPart(1, 0, [](size_t, size_t) {}), Error);
}

TEST(WorkerPoolThreads, LoopsInsideJobsAndPartsComeToAnEnd) {
    WorkerPool pool(2);
    std::atomic<int> sum = 0;
    Countdown countdown(20);
    // More jobs than threads, each with loops of its own within a loop.
    for (int job = 0; job < 20; ++job) {
        pool.Post([&] {
            pool.ForEachPart(10, 1, [&](size_t, size_t) {
                pool.ForEachPart(10, 3,
                                 [&](size_t begin, size_t end) { sum += static_cast<int>(end - begin); });
            });
            countdown.Done();
        });
    }
    countdown.Wait();
    EXPECT_EQ(sum, 2000);
}

TEST(WorkerPoolThreads, ThrowsTheLowestFailureOnceAllPartsAreDone) {
    WorkerPool pool(3);
    for (int round = 0; round < 50; ++round) {
        std::atomic<int> finished = 0;
        try {
            pool.ForEachPart(100, 1, [&](size_t begin, size_t) {
                ++finished;
                if (begin % 10 == 7) throw std::runtime_error(std::to_string(begin));
            });
            ADD_FAILURE() << "threw nothing";
        } catch (const std::runtime_error& error) {
            EXPECT_STREQ(error.what(), "7");
        }
        EXPECT_EQ(finished, 100);
    }
}

TEST(WorkerPoolThreads, EndingWaitsForRunningJobsAndDropsTheRest) {
    std::atomic<int> finished = 0;
    Countdown started(1);
    {
        WorkerPool pool(1);
        const auto is_ending = [&pool] {
            const auto kept = std::make_shared<int>();
            pool.Post([kept] {});
            return kept.use_count() == 1;
        };
        pool.Post([&, is_ending] {
            started.Done();
            while (!is_ending()) std::this_thread::yield();
            pool.Post([&] { finished += 100; });
            pool.ForEachPart(4, 1, [&](size_t, size_t) { ++finished; });
        });
        pool.Post([&] { finished += 100; });
        started.Wait();
    }
    EXPECT_EQ(finished, 4);
}

}  // namespace
}  // namespace engine
