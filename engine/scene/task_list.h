#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/world.h"
#include "engine/scene/routine.h"

namespace engine {

class Component;
struct FrameClock;

// A routine on its way. Delayed calls are routines too.
struct Task {
    enum class Kind { Routine, Call, RepeatedCall };

    Kind kind;
    Routine routine;
    Callback<void()> call;  // what a delayed call is known by
    Component* owner;       // null as soon as it's stopped
    int64_t number;
    std::shared_ptr<World> world;
    bool running = false;
    Routine::Wait::Kind waits_for = Routine::Wait::Kind::NextFrame;
    double due = 0;  // by the clock that this kind of wait goes by
};

// What components do later. A component knows its own tasks; here they wait for their time.
class TaskList {
  public:
    explicit TaskList(const FrameClock& clock) : clock_(clock) {}

    // Runs the routine up to its first wait. A destroyed owner starts nothing.
    int64_t Start(Component& owner, Task::Kind kind, Routine routine, Callback<void()> call = {});
    // Ends those of the owner's tasks that match, and with them their locals. Only a routine that is running
    // keeps them until its next wait.
    void Stop(Component& owner, const std::function<bool(const Task&)>& matches);

    void RunDue();
    // Tasks that wait for the end of the frame, with something to do before each of them.
    void RunEndOfFrame(const std::function<void()>& before_each);

  private:
    void Continue(std::unique_ptr<Task> task);
    void Wait(std::unique_ptr<Task> task);
    double Now(Routine::Wait::Kind kind) const;

    const FrameClock& clock_;
    int64_t last_number_ = 0;
    std::vector<std::unique_ptr<Task>> waiting_;
    std::vector<std::unique_ptr<Task>> end_of_frame_;
    std::vector<std::unique_ptr<Task>> due_;  // of the present run
};

}  // namespace engine
