#pragma once

#include <cstdint>
#include <vector>

namespace game {

// Where a tutorial stands in its steps: the one that runs, and the one that comes when its time has come.
// What time is, whoever plays it says: seconds, or frames of a battle.
//
//     cursor.GoTo(next, step.delay);
//     const int32_t due = cursor.TakeDue(seconds);  // in every frame, also for a delay of 0
//     if (due != StepCursor::none && IsMet(due) && cursor.Begin(due)) Show(due);
//
// So a step never begins within the end of another one, and steps that lead to each other in a circle stop
// after one round, until something happens that they may have waited for.
struct StepCursor {
    static constexpr int32_t none = -1;

    int32_t current_step_id = none;
    int32_t next_step_id = none;
    float next_step_delay = 0;

    bool IsIdle() const { return current_step_id == none && next_step_id == none; }
    // Ends the one that runs. Nothing happens while another one waits.
    void GoTo(int32_t step, float delay);
    // The one whose time has come, once, else none.
    int32_t TakeDue(float passed);
    // False when it has begun since the last Wake, and nothing changes.
    bool Begin(int32_t step);
    // Something has happened: each step may begin once more.
    void Wake() { begun_.clear(); }
    void Stop() { current_step_id = next_step_id = none; }

  private:
    std::vector<int32_t> begun_;
};

}  // namespace game
