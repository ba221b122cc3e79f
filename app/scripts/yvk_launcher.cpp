#include "app/scripts/yvk_launcher.h"

#include <chrono>
#include <utility>

#include "engine/core/guard.h"
#include "engine/core/log.h"
#include "engine/script/script_routine.h"
#include "engine/script/script_value.h"

namespace game {

using engine::Routine;

// The memory of scripts has a limit, but what waits here takes that of the game.
static void CheckRoom(size_t waiting) {
    constexpr size_t most = 10'000;
    if (waiting >= most) engine::Throw(engine::ErrorKind::Overflow, "too much is waiting already");
}

void YVKLauncher::ExecAction(GameLauncherDelegate action, GameLauncherDelegate callback) {
    CheckRoom(tasks_.size());
    tasks_.push_back({std::move(action), std::move(callback)});
}

void YVKLauncher::ExecActionImmediately(GameLauncherDelegate action, GameLauncherDelegate callback) {
    CheckRoom(immediate_tasks_.size());
    immediate_tasks_.push_back({std::move(action), std::move(callback)});
}

void YVKLauncher::Run(std::deque<ActionTask>& queue) {
    const ActionTask task = std::move(queue.front());
    queue.pop_front();
    engine::Guard("a task of the scripts", [&] {
        task.action();
        if (task.callback) task.callback();
    });
}

int32_t YVKLauncher::StartRoutine(Routine routine) {
    CheckRoom(waiting_.size() + running_.size());
    waiting_.emplace(++last_id_, std::move(routine));
    return last_id_;
}

void YVKLauncher::StopRoutine(int32_t id) {
    if (waiting_.erase(id) == 0) to_stop_.insert(id);
}

void YVKLauncher::WaitingForExec(float seconds, GameLauncherDelegate action) {
    StartRoutine(WaitingForExecRoutine(seconds, std::move(action)));
}

Routine YVKLauncher::WaitingForExecRoutine(float seconds, GameLauncherDelegate action) {
    co_await engine::RealSeconds(seconds);
    if (action) action();
}

// Forgets it when it has ended.
Routine YVKLauncher::Follow(std::shared_ptr<Routine> routine, int32_t id) {
    const auto go_on = [&] { routine->Resume(); };
    while (engine::Guard("a routine of the scripts", go_on) && !routine->Done())
        co_await std::move(routine->Waiting());
    running_.erase(id);
}

void YVKLauncher::Clear() {
    if (!made_) return;
    made_->OnUpdate = made_->OnLateUpdate = {};
    made_->tasks_.clear();
    made_->immediate_tasks_.clear();
    made_->waiting_.clear();
    made_->is_stopping_all_ = true;
}

void YVKLauncher::OnCreate() {
    SingletonComponent::OnCreate();
    made_ = this;
}

void YVKLauncher::OnStep() {
    if (const GameLauncherDelegate update = OnUpdate) engine::Guard("OnUpdate of the scripts", update);
    if (std::exchange(is_stopping_all_, false)) {
        engine::LogInfo("停止所有协程");
        StopRoutines();
        running_.clear();
    }
    for (const int32_t id : std::exchange(to_stop_, {})) {
        const auto routine = running_.find(id);
        if (routine == running_.end()) continue;
        Component::StopRoutine(routine->second);
        running_.erase(routine);
    }
    // Both go on with what they add themselves, but not for ever.
    using Clock = std::chrono::steady_clock;
    constexpr auto longest = std::chrono::milliseconds(20);
    const auto routines_end = Clock::now() + longest;
    do {
        for (auto& [id, routine] : std::exchange(waiting_, {})) {
            running_[id] = 0;
            const int64_t number =
                Component::StartRoutine(Follow(std::make_shared<Routine>(std::move(routine)), id));
            // A short routine may have ended already.
            if (const auto started = running_.find(id); started != running_.end()) started->second = number;
        }
    } while (!waiting_.empty() && Clock::now() < routines_end);
    for (const auto end = Clock::now() + longest; !immediate_tasks_.empty() && Clock::now() < end;)
        Run(immediate_tasks_);
    if (!tasks_.empty()) Run(tasks_);
}

void YVKLauncher::OnLateStep() {
    if (const GameLauncherDelegate update = OnLateUpdate)
        engine::Guard("OnLateUpdate of the scripts", update);
}

// ---- for scripts

namespace {

using Action = YVKLauncher::GameLauncherDelegate;

YVKLauncher& Launcher() {
    return YVKLauncher::Instance();
}
const Action& Needed(const Action& action) {
    if (!action) engine::Throw(engine::ErrorKind::NullReference, "there is nothing to do");
    return action;
}

// None without a function, nor once it has failed: it would do so in each frame.
template <Action YVKLauncher::*hook>
void SetHook(const std::shared_ptr<engine::ScriptReference>& function) {
    Launcher().*hook = {};
    if (!function) return;
    Launcher().*hook = [function] {
        if (!function->Call()) Launcher().*hook = {};
    };
}
void Exec(const Action& action, const Action& callback) {
    Launcher().ExecAction(Needed(action), callback);
}
void ExecImmediately(const Action& action, const Action& callback) {
    Launcher().ExecActionImmediately(Needed(action), callback);
}

Routine RunScript(engine::ScriptRoutine script) {
    while (const std::optional<double> seconds = script.Resume())
        co_await (*seconds > 0 ? engine::RealSeconds(*seconds) : engine::NextFrame());
}
int32_t StartScript(const std::shared_ptr<engine::ScriptReference>& function) {
    return Launcher().StartRoutine(RunScript(engine::ScriptRoutine(function)));
}
void StopScript(int32_t id) {
    Launcher().StopRoutine(id);
}
void StopAll() {
    Launcher().StopAllRoutine();
}
void Wait(float seconds, const Action& action) {
    Launcher().WaitingForExec(seconds, action);
}

using engine::Bound;
constexpr engine::ScriptOffer launcher_rows[] = {
    {"YVKLauncher", "OnUpdate", Bound<&SetHook<&YVKLauncher::OnUpdate>>},
    {"YVKLauncher", "OnLateUpdate", Bound<&SetHook<&YVKLauncher::OnLateUpdate>>},
    {"YVKLauncher", "ExecAction", Bound<&Exec>},
    {"YVKLauncher", "ExecActionImmediately", Bound<&ExecImmediately>},
    {"YVKLauncher", "StartRoutine", Bound<&StartScript>},
    {"YVKLauncher", "StopRoutine", Bound<&StopScript>},
    {"YVKLauncher", "StopAllRoutine", Bound<&StopAll>},
    {"YVKLauncher", "WaitingForExec", Bound<&Wait>},
};

}  // namespace

const std::span<const engine::ScriptOffer> launcher_offers = launcher_rows;

}  // namespace game
