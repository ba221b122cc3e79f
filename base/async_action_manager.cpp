#include "base/async_action_manager.h"

#include <algorithm>
#include <utility>

#include "engine/core/guard.h"

namespace tolvi {

namespace {

class FunctionAction final : public AsyncActionManager::Action, public engine::Pooled {
  public:
    explicit FunctionAction(std::function<void()> function) : function_(std::move(function)) {}
    void DoAction() override { function_(); }

  private:
    std::function<void()> function_;
};

}  // namespace

void AsyncActionManager::Init() {
    const std::lock_guard lock(mutex_);
    is_init_ = true;
}

void AsyncActionManager::Clear() {
    engine::PoolDeque<std::unique_ptr<Action>> actions;
    engine::PoolDeque<std::shared_ptr<AsyncInstance>> new_jobs;
    {
        const std::lock_guard lock(mutex_);
        is_init_ = false;
        actions.swap(actions_);
        new_jobs.swap(new_jobs_);
    }
    for (const auto& job : std::exchange(running_jobs_, {})) {
        engine::Guard("end of a job", [&] { job->Clear(); });
    }
}

void AsyncActionManager::DoAsyncAction(std::function<void()> action) {
    DoAsyncAction(std::make_unique<FunctionAction>(std::move(action)));
}

void AsyncActionManager::DoAsyncAction(std::unique_ptr<Action> action) {
    const std::lock_guard lock(mutex_);
    if (is_init_) actions_.push_back(std::move(action));
}

void AsyncActionManager::AddAsyncInstance(std::shared_ptr<AsyncInstance> instace) {
    const std::lock_guard lock(mutex_);
    if (is_init_) new_jobs_.push_back(std::move(instace));
}

void AsyncActionManager::MainThreadUpdate() {
    const engine::WorldScope home(world_.lock());
    for (std::unique_ptr<Action> action; TakeNext(actions_, action);) {
        engine::Guard("queued action", [&] { action->DoAction(); });
    }
    for (std::shared_ptr<AsyncInstance> job; TakeNext(new_jobs_, job);) {
        running_jobs_.push_back(job);
        if (!engine::Guard("start of a job", [&] { job->Init(); })) End(job);
    }
    for (size_t i = 0; i < running_jobs_.size();) {
        const std::shared_ptr<AsyncInstance> job = running_jobs_[i];
        bool goes_on = false;
        engine::Guard("job", [&] {
            if (job->IsFinish()) return;
            job->Update();
            goes_on = true;
        });
        if (goes_on) {
            ++i;
        } else {
            End(job);
        }
    }
}

template <class Work>
bool AsyncActionManager::TakeNext(engine::PoolDeque<Work>& queue, Work& next) {
    next = nullptr;  // ends before the next one begins
    const std::lock_guard lock(mutex_);
    if (queue.empty()) return false;
    next = std::move(queue.front());
    queue.pop_front();
    return true;
}

void AsyncActionManager::End(const std::shared_ptr<AsyncInstance>& job) {
    const auto place = std::find(running_jobs_.begin(), running_jobs_.end(), job);
    if (place == running_jobs_.end()) return;  // everything was cleared meanwhile
    running_jobs_.erase(place);
    engine::Guard("end of a job", [&] { job->Clear(); });
}

}  // namespace tolvi
