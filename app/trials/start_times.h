#pragma once

#include <chrono>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/ref.h"

namespace game {

// How long the way from the start of the program into the hall takes, or from there through a battle, and
// which frames took long. What a player does on the start screen is no part of it.
class StartTimes : public engine::Referable {
  public:
    enum class Way { IntoHall, ThroughBattle };

    // Measures the frames of the current runtime from now on.
    explicit StartTimes(Way way);

    // The state that the game is in.
    void SetStep(std::string_view state);
    // The player has touched a widget.
    void OnMove(std::string_view widget);
    // A line for each step, and the sums.
    std::string Report() const;

  private:
    using Clock = std::chrono::steady_clock;
    struct Step {
        std::string name;
        Clock::time_point begin;
        double longest_frame = 0;  // ms
        double most_work = 0;      // the same in time of the processor, which other programs don't lengthen
        bool is_players = false;
    };

    void Begin(std::string name, bool is_players = false);
    void BeginFrame();
    void EndFrame();

    const Way way_;
    std::vector<Step> steps_;
    std::string state_;
    Clock::time_point frame_;
    double frame_work_ = 0;  // ms
};

}  // namespace game
