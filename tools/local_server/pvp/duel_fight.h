#pragma once

#include <atomic>
#include <cstdint>
#include <stop_token>
#include <thread>

#include "battle/recordings/battle_replay.h"
#include "net/messages/battle.h"
#include "net/messages/pvp.h"

namespace game {

// Fights a duel again without a picture, on a thread of its own, where the players can't be believed. A few
// are fought at once, and others wait for them.
class DuelFight {
  public:
    // As it has begun, and what was played until now.
    DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content);

    // Nobody: it was not over by then, or can't be fought again.
    enum class Winner : uint8_t { Open, Nobody, Blue, Red };
    Winner Result() const { return winner_; }
    int32_t LastFrame() const { return last_frame_; }

  private:
    const int32_t last_frame_;
    std::atomic<Winner> winner_ = Winner::Open;
    std::jthread thread_;  // the last one: it uses all. What was played is its own, and ends with it.
};

}  // namespace game
