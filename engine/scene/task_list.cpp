/*
 * Runs routines in pieces, each from one wait to the next. Start gives a new task to Continue,
 * which resumes the routine and then either hands the task to Wait or destroys it. Wait puts it on
 * one of two lists, and RunDue or RunEndOfFrame brings it back. The lists own the tasks, while a
 * component holds plain pointers; a null owner marks a stopped task still to be thrown away.
 */
#include "engine/scene/task_list.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <tuple>
#include <utility>

#include "engine/scene/component.h"
#include "engine/scene/runtime.h"

namespace engine {

using Kind = Routine::Wait::Kind;

int64_t TaskList::Start(Component& owner, Task::Kind kind, Routine routine, Callback<void()> call) {
    if (!owner.Life().Alive()) return 0;
    const int64_t number = ++last_number_;
    std::unique_ptr<Task> task(
        new Task{kind, std::move(routine), std::move(call), &owner, number, World::Share()});
    // Entered before the first run, so that a Stop called from inside the routine already finds
    // it.
    owner.tasks_.push_back(task.get());
    Continue(std::move(task));
    return number;
}

void TaskList::Stop(Component& owner, const std::function<bool(const Task&)>& matches) {
    // Taken off the list first: what a routine's locals do on their way out may start and stop others.
    std::vector<Task*> stopped;
    std::erase_if(owner.tasks_, [&](Task* task) {
        if (!matches(*task)) return false;
        task->owner = nullptr;
        stopped.push_back(task);
        return true;
    });
    for (Task* task : stopped) {
        // A running routine can't be destroyed from within itself; Continue sees the null owner
        // afterwards and drops the task.
        if (!task->running) task->routine = Routine();
    }
}

void TaskList::RunDue() {
    // Stopped tasks go to the back as well and so leave the list. std::partition keeps no order,
    // hence the sort below.
    const auto due = std::partition(waiting_.begin(), waiting_.end(), [&](const auto& task) {
        return task->owner && Now(task->waits_for) < task->due;
    });
    due_.assign(std::make_move_iterator(due), std::make_move_iterator(waiting_.end()));
    waiting_.erase(due, waiting_.end());
    // The kind comes first because times of different clocks can't be compared; at equal times,
    // the task started first runs first.
    std::sort(due_.begin(), due_.end(), [](const auto& a, const auto& b) {
        return std::tie(a->waits_for, a->due, a->number) < std::tie(b->waits_for, b->due, b->number);
    });
    for (auto& task : due_) {
        if (task->owner) Continue(std::move(task));
    }
    due_.clear();
}

void TaskList::RunEndOfFrame(const std::function<void()>& before_each) {
    // A task that waits for the end of the frame again lands on the emptied list, so it isn't run
    // twice here.
    due_.swap(end_of_frame_);
    for (auto& task : due_) {
        before_each();
        if (task->owner) Continue(std::move(task));
    }
    due_.clear();
}

void TaskList::Continue(std::unique_ptr<Task> task) {
    const WorldScope scope(task->world);
    Component& owner = *task->owner;
    task->running = true;
    try {
        const std::function<bool()>& done = task->routine.Waiting().done;
        // A condition that doesn't hold yet sends the task back to Wait without resuming it.
        if (!done || done()) task->routine.Resume();
    } catch (...) {
        owner.LogFailure("routine");
        task->routine = Routine();
    }
    task->running = false;
    if (task->owner && !task->routine.Done()) {
        Wait(std::move(task));
    } else {
        std::erase(owner.tasks_, task.get());
        task.reset();  // still in its own world
    }
}

void TaskList::Wait(std::unique_ptr<Task> task) {
    const Routine::Wait& wait = task->routine.Waiting();
    task->waits_for = wait.kind;
    if (wait.kind == Kind::EndOfFrame) {
        end_of_frame_.push_back(std::move(task));
        return;
    }
    // Even a wait of no length ends only when its clock has moved on.
    const double now = Now(wait.kind);
    // With the frame at 7 and no seconds to wait, due lies just above 7: RunDue passes over the
    // task at 7 and takes it at 8.
    const double soonest = std::nextafter(now, std::numeric_limits<double>::infinity());
    task->due = std::max(soonest, now + wait.seconds);
    waiting_.push_back(std::move(task));
}

// The clock that a wait goes by.
double TaskList::Now(Kind kind) const {
    switch (kind) {
        case Kind::Seconds:
            return clock_.total;
        case Kind::RealSeconds:
            return clock_.real_total;
        case Kind::NextFrame:
        case Kind::EndOfFrame:
        case Kind::Until:
            break;
    }
    return static_cast<double>(clock_.frame);
}

}  // namespace engine
