/*
 * Runs posted jobs on a fixed set of threads that share one queue under one mutex. Post notes the
 * poster's world beside the job, and a worker enters that world before it runs the job without the
 * lock. Stopping drops what still waits, wakes the workers and joins them.
 */
#include "engine/core/worker_pool.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>
#include <utility>
#include <vector>

#include "engine/core/crash.h"
#include "engine/core/deferred_free.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/world.h"

namespace engine {

namespace {

struct Job {
    std::shared_ptr<World> world;
    std::function<void()> work;
};

}  // namespace

struct WorkerPool::State {
    std::mutex mutex;
    std::condition_variable work_arrived;
    std::deque<Job> jobs;
    bool stopping = false;
    std::vector<std::thread> threads;

    // Also covers a constructor that throws after some threads have started. After ~WorkerPool it
    // finds no threads left to join.
    ~State() { Stop(); }

    void Stop() {
        // Outlives the lock below, so that what the dropped jobs captured is destroyed without the
        // mutex held; a destructor that posts would otherwise lock it twice.
        std::deque<Job> dropped;
        {
            const std::lock_guard lock(mutex);
            stopping = true;
            dropped.swap(jobs);
        }
        work_arrived.notify_all();
        for (std::thread& thread : threads) thread.join();
        threads.clear();
    }

    void Work() {
        BeginThread("worker");
        std::unique_lock lock(mutex);
        while (true) {
            work_arrived.wait(lock, [&] { return stopping || !jobs.empty(); });
            if (stopping) return;
            RunJob(lock);
        }
    }

    // Entered and left with the lock held, but the job runs without it, so that it may post and
    // other workers can go on.
    void RunJob(std::unique_lock<std::mutex>& lock) {
        Job job = std::move(jobs.front());
        jobs.pop_front();
        lock.unlock();
        {
            const WorldScope scope(std::move(job.world));
            Guard("worker job", job.work);
            // What it captured ends in the same world, and before the next job begins.
            job.work = nullptr;
        }
        DeferredFree::Rest();
        lock.lock();
    }
};

WorkerPool::WorkerPool(int threads) : state_(std::make_unique<State>()) {
    if (threads < 1) Throw(ErrorKind::Argument, "a worker pool needs a thread");
    for (int i = 0; i < threads; ++i) {
        state_->threads.emplace_back([state = state_.get()] { state->Work(); });
    }
}

// While the pool still has its state: running jobs may use it to the end.
WorkerPool::~WorkerPool() {
    state_->Stop();
}

void WorkerPool::Post(std::function<void()> job) {
    Job item{World::Share(), std::move(job)};
    {
        const std::lock_guard lock(state_->mutex);
        // The refused item is destroyed after the lock is released, being declared outside its
        // block.
        if (state_->stopping) return;
        state_->jobs.push_back(std::move(item));
    }
    state_->work_arrived.notify_one();
}

int WorkerPool::Threads() const {
    return static_cast<int>(state_->threads.size());
}

WorkerPool& WorkerPool::Shared() {
    // hardware_concurrency() may answer 0, which still gives one thread; 8 gives 7.
    static WorkerPool& pool =
        *new WorkerPool(std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 1));
    return pool;
}

}  // namespace engine
