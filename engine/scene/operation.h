#pragma once

#include <string>

#include "engine/core/signal.h"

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

    // Raised once. A handler that is added to a finished operation runs in the next frame.
    void WhenDone(Callback<void()> handler);

    // For whoever carries it out.
    void SetProgress(float progress) { progress_ = progress; }
    void Succeed();
    void Fail(std::string problem);

  private:
    void Finish(State state);

    State state_ = State::Running;
    float progress_ = 0;
    std::string problem_;
    Signal<> done_;
};

}  // namespace engine
