/*
 * Keeps a list of steps, each with its start and its slowest frame, and turns it into a table of
 * times. SetStep and OnMove begin new steps as the game changes state or the player touches
 * something, while two hooks in the runtime measure each frame. A step has no end of its own: it
 * lasts until the next one begins. Report therefore leaves out the step still running.
 */
#include "app/trials/start_times.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "engine/core/text.h"
#include "engine/scene/runtime.h"

namespace game {

namespace {

// As near to the start of the process as it gets.
const auto process_start = std::chrono::steady_clock::now();

double Milliseconds(std::chrono::steady_clock::duration time) {
    return std::chrono::duration<double, std::milli>(time).count();
}

// Of this thread, since it began.
double ProcessorMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) / 1e6;
}

}  // namespace

StartTimes::StartTimes(Way way) : way_(way) {
    // Into the hall, the first step reaches back to process_start, which was taken before this
    // object existed. Through a battle, the time runs from the construction.
    if (way == Way::IntoHall) {
        steps_.push_back({"engine", process_start});
    } else {
        Begin("the hall, from the press on");
    }
    engine::Runtime::Current().Plug(engine::Phase::Input, engine::Bind<&StartTimes::BeginFrame>(this));
    engine::Runtime::Current().Plug(engine::Phase::Destroys, engine::Bind<&StartTimes::EndFrame>(this));
}

void StartTimes::SetStep(std::string_view state) {
    // The first call ends the "engine" step. An empty state equals the initial state_, so it
    // begins "documents" and nothing else, and that step lasts until a state with a name arrives.
    if (steps_.size() == 1 && way_ == Way::IntoHall) Begin("documents");
    if (state == state_) return;
    state_ = state;
    Begin(state_);
}

void StartTimes::OnMove(std::string_view widget) {
    if (way_ == Way::ThroughBattle) {
        if (widget.starts_with("btn_")) Begin(engine::Concat("  after ", widget));
    } else if (state_ == "GAME_STATE_LOGO") {
        // Further touches stay in the player's step instead of each beginning another. The start
        // button then begins a step that counts again.
        if (!steps_.back().is_players) Begin("start screen", true);
        if (widget == "start_game_button") Begin("sign-in at the game server");
    }
}

void StartTimes::Begin(std::string name, bool is_players) {
    steps_.push_back({.name = std::move(name), .begin = Clock::now(), .is_players = is_players});
}

void StartTimes::BeginFrame() {
    frame_ = Clock::now();
    frame_work_ = ProcessorMilliseconds();
}

// A frame is charged to the step that is the last one when the frame ends, even if that step began
// in the middle of it.
void StartTimes::EndFrame() {
    Step& step = steps_.back();
    step.longest_frame = std::max(step.longest_frame, Milliseconds(Clock::now() - frame_));
    step.most_work = std::max(step.most_work, ProcessorMilliseconds() - frame_work_);
}

std::string StartTimes::Report() const {
    std::string report = "      ms  longest frame  most work\n";
    double total = 0;
    std::string sums;
    // Stops one short, as each time needs the begin of the following step.
    for (size_t i = 0; i + 1 < steps_.size(); ++i) {
        const Step& step = steps_[i];
        const double time = Milliseconds(steps_[i + 1].begin - step.begin);
        char line[200];
        std::snprintf(line, sizeof line, "%8.0f %14.0f %10.0f  %s\n", time, step.longest_frame,
                      step.most_work, step.name.c_str());
        report += line;
        if (!step.is_players) total += time;
        const bool is_last = i + 2 == steps_.size();
        // Later the player is only asked for his name.
        const bool is_at_start_screen = step.is_players && sums.empty();
        // Sums are written at the first player's step and at the last finished step. With begins
        // at 0, 300, 500, 2000 (player), 9000 and 9800 they are 2000 and 800; the 7000 of the
        // player get a line but are in neither sum.
        if (!is_at_start_screen && !is_last) continue;
        std::snprintf(line, sizeof line, "%8.0f ms %s\n", total,
                      !is_last                ? "from the start to the start screen"
                      : way_ == Way::IntoHall ? "from Start into the hall"
                                              : "from the press on, with what the player did");
        sums += line;
        total = 0;
    }
    return report + sums;
}

}  // namespace game
