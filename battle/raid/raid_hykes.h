#pragma once

#include <cstdint>
#include <vector>

#include "battle/loop/state_digest.h"

namespace game {

// Perks that the rooms of a raid vote on. Everybody in a room has the same, until the next vote.
class RaidHykesInBattleManager {
  public:
    // Each player takes an id, in this order.
    void Init(const std::vector<int32_t>& session_ids);
    // In place of those before. Ids below 0 are no perks.
    void AddHykesToAllPlayers(const std::vector<int32_t>& hykes_ids);
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    struct RaidHykesInGameVO {
        int32_t session_id = 0;
        int32_t hykes_caster_id = 0;  // where the perks come from
        std::vector<int32_t> hykes_ids;

        void AddHykes(int32_t hykes_id);
        void Clear();
    };

    std::vector<RaidHykesInGameVO> players_;
};

}  // namespace game
