#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/raid/raid_vo.h"

namespace game {

// One room of the second phase of level 1: its dragon, whose life is counted in hits, and the vote on loading
// the cannon. All players of the room have to agree; then an enemy comes who has to fall.
class RaidLevel1Phase2VO : public RaidBasicVO {
  public:
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    // Of the phase (PhaseBattleVO::args), all in frames.
    enum CannonArg : int32_t { LOADING = 0, AFTER_REFUSAL = 1, VOTE = 2, WINDOW = 3 };

    void Construct(const RaidRoom& room);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    // ---- For screens and robots, from any thread

    // The players who agree to the vote that runs.
    std::vector<int32_t> GetCurrentCannonReadyList() const { return *current_cannon_ready_list.Get(); }
    bool IsCannonReady(int32_t session_id) const;
    int32_t GetCurrentCannonReadyFailTimeIndex() const { return current_cannon_ready_fail_time_index; }
    int32_t GetNextCannonReadyIndex() const { return next_cannon_ready_index; }

    // ---- For its state

    int32_t total_blue_hp = 0, current_blue_hp = 0;
    tolvi::Published<std::vector<int32_t>> current_cannon_ready_list;  // session ids
    tolvi::Cell<int32_t> current_cannon_ready_fail_time_index = -1;    // frame; -1 without a vote
    tolvi::Cell<int32_t> next_cannon_ready_index = never;              // first frame for a vote

  private:
    void OnRegister() override;
};

}  // namespace game
