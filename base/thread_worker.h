#pragma once

#include <atomic>
#include <latch>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "engine/core/callback.h"

namespace tolvi {

class ThreadWorker;

// One pass of a worker thread. Each paces itself: the next one follows at once.
using ThreadProc = engine::Callback<void(ThreadWorker&)>;

// A thread that makes one pass after another until somebody stops it, or a pass fails.
class ThreadWorker {
  public:
    const std::string& NAME() const { return name_; }
    bool is_runing() const { return !should_stop_; }

    // From any thread. A pass that runs is the last one.
    void RequestStop() { should_stop_ = true; }
    // Until the last pass is over. Never from inside a pass.
    void WaitForEnd() const { ended_.wait(); }

  private:
    friend class ThreadPoolUtils;

    ThreadWorker(ThreadProc proc, std::string name) : proc_(std::move(proc)), name_(std::move(name)) {}
    void DoWork();

    const ThreadProc proc_;
    const std::string name_;
    std::atomic<bool> should_stop_{false};
    std::latch ended_{1};
};

class ThreadPoolUtils {
  public:
    // The process does not end before its foreground threads have.
    enum class Ground { Foreground, Background };

    // Starts a thread in the world of the caller. Null for an empty callback; a name is made up for "".
    static std::shared_ptr<ThreadWorker> AddThread(ThreadProc proc, std::string_view name, Ground ground);

    // Ends all of them, for good.
    static inline std::atomic<bool> STOP_ALL_THREAD{false};
};

}  // namespace tolvi
