#pragma once

#include "ui/battle/raid/challenge_vote.h"

namespace game {

// The vote of the own room on loading its cannon: everybody there has to agree.
class CannonVoteUI : public ChallengeVote {
  protected:
    int32_t EndFrame() const override;
    int32_t NextFrame() const override;
    RaidVote Vote() const override;
    bool Ask() const override;
    void TakeVote(int32_t session_id, bool is_for) override;

  private:
    // A single refusal ends the vote; the player who refused is shown for a moment.
    int32_t refused_by_ = 0;
    int32_t refused_until_ = -1;  // frame
};

}  // namespace game
