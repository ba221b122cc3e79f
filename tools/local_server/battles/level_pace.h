#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <map>
#include <memory>

#include "battle/loop/battle_spawns.h"
#include "config/records/enemies.h"

namespace game {

// How fast a level can be fought, however well: its enemies come when its table says. Clients that tell
// better results aren't believed.
class LevelPace {
  public:
    // What a room has chosen, and how many waves its players can skip behind a wave.
    struct Choices {
        BattleSpawns::SpeedUp speed_up;
        std::map<int32_t, int32_t> skips;
    };

    // Everything is possible.
    LevelPace() = default;
    LevelPace(const BattleSpawnsConfigVO& waves, int32_t ready_frames, const Choices& choices);

    // Whether somebody can tell of this wave by then: waves count as soon as the next one is announced.
    bool CanReach(int32_t wave, int32_t frames) const;
    bool CanWin(int32_t frames) const { return frames >= victory_; }
    // How many of so many waves had to be beaten: those behind the last boss only come for points.
    int32_t ToBeat(int32_t waves) const { return std::min(waves, last_); }

  private:
    bool has_waves_ = false;
    std::map<int32_t, int32_t> starts_;                   // the first enemy of each wave; frames
    int32_t victory_ = 0;                                 // the last enemy that has to come for it
    int32_t last_ = std::numeric_limits<int32_t>::max();  // the wave of the last boss
};

}  // namespace game
