#pragma once

#include <atomic>
#include <cstdint>
#include <stop_token>
#include <thread>

#include "battle/recordings/battle_replay.h"
#include "net/messages/battle_records.h"
#include "net/messages/pvp_records.h"

namespace game {

// Fights a duel again on a thread of its own, to decide it when the players can't be believed. Only a few
// fights run at once; others wait for them. One takes about a hundredth of the time that the duel took.
class DuelFight {
  public:
    // Takes the record with which the duel began, and all frames that were played.
    DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content);

    // Open while the fight goes on. Nobody if the duel wasn't over in the last frame, and Unknown if it can't
    // be repeated.
    enum class Winner : uint8_t { Open, Unknown, Nobody, Blue, Red };
    Winner Result() const { return winner_; }
    int32_t LastFrame() const { return last_frame_; }

  private:
    const int32_t last_frame_;
    std::atomic<Winner> winner_ = Winner::Open;
    std::jthread thread_;  // the last one: it uses all. What was played is its own, and ends with it.
};

}  // namespace game
