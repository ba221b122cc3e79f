#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <set>
#include <span>

#include "base/singleton_component.h"
#include "engine/core/callback.h"
#include "engine/scene/routine.h"
#include "engine/script/sandbox.h"

namespace game {

// Runs what scripts want to be done on the main thread, frame by frame: two hooks, tasks and routines. One
// that fails keeps nobody else from his turn.
class YVKLauncher : public tolvi::SingletonComponent<YVKLauncher> {
  public:
    using GameLauncherDelegate = engine::Callback<void()>;
    YVKLauncher() = default;
    YVKLauncher(const YVKLauncher&) = delete;

    GameLauncherDelegate OnUpdate, OnLateUpdate;  // first in each frame, and behind all steps

    // One of these runs in each frame; then its callback, if it has one.
    void ExecAction(GameLauncherDelegate action, GameLauncherDelegate callback = {});
    // All of these in the next one, also what they add meanwhile. What takes too long goes on in the frame
    // after.
    void ExecActionImmediately(GameLauncherDelegate action, GameLauncherDelegate callback = {});

    // It begins in the next frame at the latest. Answers a number for StopRoutine, from 0 on.
    int32_t StartRoutine(engine::Routine routine);
    void StopRoutine(int32_t id);
    // Stops the routines that run by now, in the next frame.
    void StopAllRoutine() { is_stopping_all_ = true; }
    // In real time.
    void WaitingForExec(float seconds, GameLauncherDelegate action);
    static engine::Routine WaitingForExecRoutine(float seconds, GameLauncherDelegate action);

    // The scripts have ended, and all that they wanted with them.
    static void Clear();

    void OnCreate() override;
    void OnStep() override;
    void OnLateStep() override;

  private:
    struct ActionTask {
        GameLauncherDelegate action, callback;
    };
    static void Run(std::deque<ActionTask>& queue);
    engine::Routine Follow(std::shared_ptr<engine::Routine> routine, int32_t id);

    std::deque<ActionTask> tasks_, immediate_tasks_;
    std::map<int32_t, engine::Routine> waiting_;  // to start, in their order
    std::map<int32_t, int64_t> running_;          // numbers of the frame loop
    std::set<int32_t> to_stop_;
    int32_t last_id_ = -1;
    bool is_stopping_all_ = false;

    static inline engine::Ref<YVKLauncher> made_;  // null as long as nobody has wanted anything
};

extern const std::span<const engine::ScriptOffer> launcher_offers;

}  // namespace game
