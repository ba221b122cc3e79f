#include "base/thread_worker.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "base/utils.h"
#include "engine/core/crash.h"
#include "engine/core/deferred_free.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/core/world.h"

namespace tolvi {

namespace {

std::atomic<int> current_thread_number{0};

// Holds up the end of the process until its threads have ended.
class ForegroundThreads {
  public:
    ~ForegroundThreads() {
        std::unique_lock lock(mutex_);
        ended_.wait(lock, [&] { return running_ == 0; });
    }
    void Started() {
        const std::lock_guard lock(mutex_);
        ++running_;
    }
    void Ended() {
        const std::lock_guard lock(mutex_);
        --running_;
        ended_.notify_all();
    }

    static ForegroundThreads& Instance() {
        static ForegroundThreads threads;
        return threads;
    }

  private:
    std::mutex mutex_;
    std::condition_variable ended_;
    int running_ = 0;
};

}  // namespace

void ThreadWorker::DoWork() {
    engine::BeginThread(name_);
    engine::LogInfo("ADD  THREAD", ++current_thread_number, "   name   ", name_);
    engine::Guard(name_, [&] {
        while (is_runing() && !ThreadPoolUtils::STOP_ALL_THREAD) {
            proc_(*this);
            engine::DeferredFree::Rest();
        }
    });
    should_stop_ = true;
    engine::LogInfo("REMOVE  THREAD", --current_thread_number, "   name   ", name_);
    ended_.count_down();
}

std::shared_ptr<ThreadWorker> ThreadPoolUtils::AddThread(ThreadProc proc, std::string_view name,
                                                         Ground ground) {
    if (!proc) return nullptr;
    const std::shared_ptr<ThreadWorker> worker(
        new ThreadWorker(std::move(proc), name.empty() ? Utils::GuidTo16String() : std::string(name)));
    std::thread thread([worker, ground, world = engine::World::Share()] {
        {
            const engine::WorldScope scope(world);
            worker->DoWork();
        }
        if (ground == Ground::Foreground) ForegroundThreads::Instance().Ended();
    });
    if (ground == Ground::Foreground) ForegroundThreads::Instance().Started();
    thread.detach();
    return worker;
}

}  // namespace tolvi
