#pragma once

#include <cstdint>

#include "base/concurrent_list.h"
#include "battle/loop/state_digest.h"
#include "engine/core/ref.h"

namespace game {

// The perks of one player.
class HykesInGameVO : public engine::Referable {
  public:
    // Takes an id: what the perks do comes from it.
    explicit HykesInGameVO(int32_t session_id);

    // A perk that the table doesn't have is there, and does nothing.
    void AddHykes(int32_t hykes_id);
    void RemoveHykes(int32_t hykes_id);
    // What the perks have done to key enemies goes on.
    void Clear();

    tolvi::FixedArray<int32_t> GetHykesIdList() const { return hykes_ids_.GetReadOnlyArray(); }
    bool IsHasHykes(int32_t hykes_id) const { return hykes_ids_.Contains(hykes_id); }
    void AddTo(StateDigest& digest) const { digest.AddList(hykes_ids_.GetReadOnlyArray()); }

  private:
    void Stop(int32_t hykes_id) const;

    const int32_t session_id_;
    const int32_t hykes_caster_id_;
    tolvi::ConcurrentList<int32_t> hykes_ids_;  // in the order in which they came
};

}  // namespace game
