#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/core/callback.h"
#include "engine/core/world.h"

namespace engine {

// Something that takes a while: a scene that loads, an asset, a request. Main thread only. It never
// completes inside the call that began it.
class Operation {
  public:
    enum class State { Running, Succeeded, Failed };

    virtual ~Operation() = default;

    State Status() const { return state_; }
    bool Done() const { return state_ != State::Running; }
    bool Succeeded() const { return state_ == State::Succeeded; }
    float Progress() const { return progress_; }  // 0 to 1
    const std::string& Problem() const { return problem_; }

    // Called once, in the world of the caller. A handler that is added to a finished operation runs in the
    // next frame.
    void WhenDone(Callback<void()> handler);

    // For whoever carries it out. The first end counts.
    void SetProgress(float progress) { progress_ = progress; }
    void Succeed();
    void Fail(std::string problem);

  private:
    struct Waiter {
        Callback<void()> handler;
        std::shared_ptr<World> world;
    };

    void Finish(State state);

    State state_ = State::Running;
    float progress_ = 0;
    std::string problem_;
    std::vector<Waiter> waiters_;
};

}  // namespace engine
