#include "engine/core/worker_pool.h"

#include <algorithm>
#include <atomic>
#include <condition_variable>
#include <deque>
#include <exception>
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

// One call of ForEachPart, living on the stack of its caller. Whoever joins draws parts until none is left.
class Loop {
  public:
    using Body = std::function<void(size_t begin, size_t end)>;

    Loop(size_t count, size_t part, const Body& body)
        : count_(count), part_(part), parts_(count / part + (count % part != 0)), body_(body) {}

    size_t Parts() const { return parts_; }
    const std::shared_ptr<World>& HomeWorld() const { return world_; }

    bool HasMore() const { return next_.load(std::memory_order_relaxed) + 1 < parts_; }

    void Join() {
        for (size_t index = next_++; index < parts_; index = next_++) {
            const size_t begin = index * part_;
            try {
                body_(begin, begin + std::min(part_, count_ - begin));
            } catch (...) {
                Fail(index);
            }
        }
    }

    void ThrowFailure() const {
        if (failure_) std::rethrow_exception(failure_);
    }

    int helpers = 0;  // guarded by the pool

  private:
    // Of several failures the one of the lowest part counts, however the threads raced.
    void Fail(size_t index) {
        const std::lock_guard lock(failure_mutex_);
        if (failure_ && failed_part_ < index) return;
        failure_ = std::current_exception();
        failed_part_ = index;
    }

    const size_t count_;
    const size_t part_;
    const size_t parts_;
    const Body& body_;
    const std::shared_ptr<World> world_ = World::Share();
    std::atomic<size_t> next_{0};
    std::mutex failure_mutex_;
    std::exception_ptr failure_;
    size_t failed_part_ = 0;
};

}  // namespace

struct WorkerPool::State {
    std::mutex mutex;
    std::condition_variable work_arrived;
    std::condition_variable helper_left;
    std::deque<Job> jobs;
    std::vector<Loop*> loops;  // those that still have parts to draw
    bool stopping = false;
    std::vector<std::thread> threads;

    ~State() { Stop(); }

    void Stop() {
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
            work_arrived.wait(lock, [&] { return stopping || !loops.empty() || !jobs.empty(); });
            if (stopping) return;
            // Somebody waits for a loop, and for the innermost one first.
            if (!loops.empty()) {
                Help(*loops.back(), lock);
            } else {
                RunJob(lock);
            }
        }
    }

    void Help(Loop& loop, std::unique_lock<std::mutex>& lock) {
        ++loop.helpers;
        lock.unlock();
        // One wakes the next, so that a short loop does not disturb everybody.
        if (loop.HasMore()) work_arrived.notify_one();
        {
            const WorldScope scope(loop.HomeWorld());
            loop.Join();
        }
        DeferredFree::Rest();
        lock.lock();
        std::erase(loops, &loop);
        // The caller of a loop frees it as soon as the last helper has left.
        if (--loop.helpers == 0) helper_left.notify_all();
    }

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
        if (state_->stopping) return;
        state_->jobs.push_back(std::move(item));
    }
    state_->work_arrived.notify_one();
}

void WorkerPool::ForEachPart(size_t count, size_t part,
                             const std::function<void(size_t begin, size_t end)>& body) {
    if (part == 0) Throw(ErrorKind::Argument, "a part holds at least one item");
    Loop loop(count, part, body);
    if (loop.Parts() > 1) {
        {
            const std::lock_guard lock(state_->mutex);
            state_->loops.push_back(&loop);
        }
        state_->work_arrived.notify_one();
    }
    loop.Join();
    if (loop.Parts() > 1) {
        // No part is left to draw; wait for those that others have drawn.
        std::unique_lock lock(state_->mutex);
        std::erase(state_->loops, &loop);
        state_->helper_left.wait(lock, [&] { return loop.helpers == 0; });
    }
    loop.ThrowFailure();
}

int WorkerPool::Threads() const {
    return static_cast<int>(state_->threads.size());
}

WorkerPool& WorkerPool::Shared() {
    static WorkerPool& pool =
        *new WorkerPool(std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 1));
    return pool;
}

}  // namespace engine
