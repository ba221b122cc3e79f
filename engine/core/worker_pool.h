#pragma once

#include <functional>
#include <memory>

namespace engine {

// A fixed set of threads for short jobs. A job that throws is logged; it runs in the world of its poster.
class WorkerPool {
  public:
    explicit WorkerPool(int threads);
    // Waits for the jobs that run; those that still wait are dropped. Not from inside a job.
    ~WorkerPool();
    WorkerPool(const WorkerPool&) = delete;
    WorkerPool& operator=(const WorkerPool&) = delete;

    void Post(std::function<void()> job);

    int Threads() const;

    // The process's own pool, one thread for each core but one; lives for ever.
    static WorkerPool& Shared();

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
