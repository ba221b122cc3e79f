#pragma once

#include <coroutine>
#include <functional>
#include <memory>
#include <utility>

namespace engine {

// A function that the frame loop goes on with, step by step:
//
//     Routine MailUI::FillLater(std::vector<Mail> mails) {
//         co_await EndOfFrame();
//         list->SetData(mails);
//     }
//     ...
//     StartRoutine(FillLater(mails));
//
// Parameters are taken by value: the caller is long gone when the body goes on. No lambdas with captures.
// A wait ends in a later frame; only one for the end of the frame can end in the same.
class Routine {
  public:
    struct Wait {
        enum class Kind { NextFrame, EndOfFrame, Seconds, RealSeconds, Until };
        Kind kind = Kind::NextFrame;
        double seconds = 0;
        std::function<bool()> done;
    };

    struct promise_type {
        Wait wait;

        Routine get_return_object() {
            return Routine(std::coroutine_handle<promise_type>::from_promise(*this));
        }
        std::suspend_always initial_suspend() noexcept { return {}; }
        std::suspend_always final_suspend() noexcept { return {}; }
        void return_void() {}
        void unhandled_exception() { throw; }  // out of resume(), where the loop catches and logs it
        std::suspend_always await_transform(Wait next) {
            wait = std::move(next);
            return {};
        }
    };

    Routine() = default;
    Routine(Routine&& other) noexcept : handle_(std::exchange(other.handle_, nullptr)) {}
    Routine& operator=(Routine&& other) noexcept {
        std::swap(handle_, other.handle_);
        return *this;
    }
    ~Routine() {
        if (handle_) handle_.destroy();
    }

    bool Done() const { return !handle_ || handle_.done(); }
    // What it waits for, after a Resume that left it unfinished.
    Wait& Waiting() { return handle_.promise().wait; }
    void Resume() { handle_.resume(); }

  private:
    explicit Routine(std::coroutine_handle<promise_type> handle) : handle_(handle) {}

    std::coroutine_handle<promise_type> handle_;
};

inline Routine::Wait NextFrame() {
    return {};
}
// After layout and before drawing: sizes are final, and what was shown in this frame has started.
inline Routine::Wait EndOfFrame() {
    return {Routine::Wait::Kind::EndOfFrame, 0, {}};
}
inline Routine::Wait Seconds(double seconds) {
    return {Routine::Wait::Kind::Seconds, seconds, {}};
}
// Not touched by the time scale.
inline Routine::Wait RealSeconds(double seconds) {
    return {Routine::Wait::Kind::RealSeconds, seconds, {}};
}
// Asked once a frame.
template <typename Done>
Routine::Wait Until(Done done) {
    return {Routine::Wait::Kind::Until, 0, std::move(done)};
}
// Until it has succeeded or failed.
template <typename Kind>
Routine::Wait Finished(const std::shared_ptr<Kind>& operation) {
    return {Routine::Wait::Kind::Until, 0, [operation] { return operation->Done(); }};
}

}  // namespace engine
