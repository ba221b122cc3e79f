#pragma once

#include <cstdint>

namespace game {

// Graphs come from tables, and what one does may be an event for others: these bounds end what would never
// end by itself. They are far above what any graph needs, and the same on every client. What lies beyond them
// does not run, and its values are 0.
class TriggerRunLimits {
  public:
    // A node inside of others, for as long as this lives. False when it may not run.
    class Level {
      public:
        explicit Level(TriggerRunLimits& limits) : limits_(limits), fits_(limits.Enter()) {}
        ~Level() { --limits_.depth_; }
        Level(const Level&) = delete;
        Level& operator=(const Level&) = delete;

        explicit operator bool() const { return fits_; }

      private:
        TriggerRunLimits& limits_;
        const bool fits_;
    };

    // One more node, or what costs as much as several. False when there were too many since the first event.
    bool Step(int32_t cost = 1);

  private:
    static constexpr int32_t most_depth = 500;
    static constexpr int32_t most_steps = 500'000;

    bool Enter();

    int32_t depth_ = 0;
    int32_t steps_ = 0;
};

}  // namespace game
