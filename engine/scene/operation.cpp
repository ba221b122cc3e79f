/*
 * Ends an operation once and tells those who wait; later calls of Succeed or Fail change nothing.
 */
#include "engine/scene/operation.h"

#include <utility>

#include "engine/core/guard.h"
#include "engine/core/main_thread.h"

namespace engine {

void Operation::WhenDone(Callback<void()> handler) {
    if (Done()) {
        MainThread::Post([handler = std::move(handler)] { handler(); });
    } else {
        waiters_.push_back({std::move(handler), World::Share()});
    }
}

void Operation::Succeed() {
    if (Done()) return;
    progress_ = 1;
    Finish(State::Succeeded);
}

void Operation::Fail(std::string problem) {
    if (Done()) return;
    problem_ = std::move(problem);
    Finish(State::Failed);
}

void Operation::Finish(State state) {
    // Set before the handlers run, so that a handler that calls WhenDone again gets its call
    // posted, not added to a list that nobody walks any more.
    state_ = state;
    // Taken out first: a handler may drop the last owner of this operation.
    for (const Waiter& waiter : std::exchange(waiters_, {})) {
        const WorldScope scope(waiter.world);
        Guard("completion of an operation", waiter.handler);
    }
}

}  // namespace engine
