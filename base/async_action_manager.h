#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <vector>

#include "base/singleton.h"
#include "engine/core/pool.h"

namespace tolvi {

// A job of the main thread that takes a while, such as an effect that plays.
class AsyncInstance {
  public:
    virtual ~AsyncInstance() = default;
    virtual void Init() = 0;      // once, in the pump after it was handed over
    virtual bool IsFinish() = 0;  // once in each pump
    virtual void Clear() = 0;     // once, when it has finished or failed, or everything stops
    virtual void Update() = 0;    // once in each pump until it has finished
};

// Carries work from any thread to the main thread: actions, which run once, and jobs. The shared one takes
// work only between Init and Clear, that is during a battle; what comes at another time is dropped.
class AsyncActionManager : public WorldSingleton<AsyncActionManager> {
  public:
    void Init();
    // Drops what waits and clears the jobs that run. Main thread only.
    void Clear();

    // From any thread. Actions run in the order in which they were handed over, never inside this call.
    void DoAsyncAction(engine::PoolCall action);
    void AddAsyncInstance(std::shared_ptr<AsyncInstance> instace);

    // The pump: all actions, also those that come meanwhile, then the jobs. What fails is logged; a job that
    // fails has finished.
    void MainThreadUpdate();

  private:
    template <class Work>
    std::optional<Work> TakeNext(engine::PoolDeque<Work>& queue);
    void End(const std::shared_ptr<AsyncInstance>& job);

    const std::weak_ptr<engine::World> world_ = engine::World::Share();  // whoever pumps, work runs in here
    std::mutex mutex_;                                                   // guards the queues and the switch
    bool is_init_ = false;
    engine::PoolDeque<engine::PoolCall> actions_;
    engine::PoolDeque<std::shared_ptr<AsyncInstance>> new_jobs_;
    std::vector<std::shared_ptr<AsyncInstance>> running_jobs_;  // main thread only
};

}  // namespace tolvi
