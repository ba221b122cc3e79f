#pragma once

#include <atomic>
#include <cstdint>
#include <stop_token>
#include <thread>

#include "battle/recordings/battle_replay.h"
#include "net/messages/battle.h"
#include "net/messages/pvp.h"

namespace game {

// Fights a duel again on a thread of its own, to decide it when the players disagree.
class DuelFight {
  public:
    // Takes the record with which the duel began, and all frames that were played.
    DuelFight(S2C_PVPReadyFinishData duel, S2C_FrameSupplement played, ContentFiles content);

    // Open while the fight goes on. Nobody if the duel wasn't over in the last frame, or can't be repeated.
    enum class Winner : uint8_t { Open, Nobody, Blue, Red };
    Winner Result() const { return winner_; }
    int32_t LastFrame() const { return played_.current_frame; }

  private:
    void Run(const std::stop_token& stop);
    Winner Fight(const std::stop_token& stop) const;

    const S2C_PVPReadyFinishData duel_;
    const S2C_FrameSupplement played_;
    const ContentFiles content_;
    std::atomic<Winner> winner_ = Winner::Open;
    std::jthread thread_{[this](const std::stop_token& stop) { Run(stop); }};  // the last one: it uses all
};

}  // namespace game
