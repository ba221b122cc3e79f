/*
 * Other threads put work into two queues under a lock, and the main thread's pump takes it out
 * piece by piece and runs it with the lock released. Actions go first, then new jobs start, then
 * the running jobs take a step.
 */
#include "base/async_action_manager.h"

#include <algorithm>
#include <utility>

#include "engine/core/guard.h"

namespace tolvi {

void AsyncActionManager::Init() {
    const std::lock_guard lock(mutex_);
    is_init_ = true;
}

void AsyncActionManager::Clear() {
    // Declared outside the locked block, so that dropped work is destroyed after the lock is
    // released and its destructors may call back in here.
    engine::PoolDeque<engine::PoolCall> actions;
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

void AsyncActionManager::DoAsyncAction(engine::PoolCall action) {
    const std::lock_guard lock(mutex_);
    if (is_init_) actions_.push_back(std::move(action));
}

void AsyncActionManager::AddAsyncInstance(std::shared_ptr<AsyncInstance> instace) {
    const std::lock_guard lock(mutex_);
    if (is_init_) new_jobs_.push_back(std::move(instace));
}

void AsyncActionManager::MainThreadUpdate() {
    const engine::WorldScope home(world_.lock());
    while (const auto action = TakeNext(actions_)) engine::Guard("queued action", *action);
    while (const auto job = TakeNext(new_jobs_)) {
        // Listed before its Init runs, so that a Clear called from there reaches it too.
        running_jobs_.push_back(*job);
        if (!engine::Guard("start of a job", [&] { (*job)->Init(); })) End(*job);
    }
    for (size_t i = 0; i < running_jobs_.size();) {
        // This copy keeps the job alive when its own Update leads to Clear.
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
            // The next job slides into place i, so i stays: when B of A, B, C ends at 1, C comes
            // next in the same pump.
            End(job);
        }
    }
}

template <class Work>
std::optional<Work> AsyncActionManager::TakeNext(engine::PoolDeque<Work>& queue) {
    const std::lock_guard lock(mutex_);
    if (queue.empty()) return std::nullopt;
    std::optional<Work> next = std::move(queue.front());
    queue.pop_front();
    return next;
}

void AsyncActionManager::End(const std::shared_ptr<AsyncInstance>& job) {
    const auto place = std::find(running_jobs_.begin(), running_jobs_.end(), job);
    if (place == running_jobs_.end()) return;  // everything was cleared meanwhile
    running_jobs_.erase(place);
    engine::Guard("end of a job", [&] { job->Clear(); });
}

}  // namespace tolvi

INSTANCE(tolvi::AsyncActionManager)
