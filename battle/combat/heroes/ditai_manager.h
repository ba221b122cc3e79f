#pragma once

#include <atomic>
#include <cstdint>
#include <vector>

#include "base/serialization/row.h"
#include "base/singleton.h"
#include "config/records/maps.h"

namespace game {

// The pads of the map, on which heroes stand. From any thread.
class DitaiManager : public tolvi::WorldSingleton<DitaiManager> {
  public:
    void Init(const tolvi::Rows<DiTaiConfigVO>& pads);
    // Nobody finds a pad any more. Those found earlier stay valid until the next battle.
    void Clear() { is_init_ = false; }

    // Null, and an error in the log, for a pad that the map does not have.
    const DiTaiConfigVO* GetDitaiConfigVO(int32_t ditai_index) const;
    int32_t GetDitaiLength() const;
    bool Has(int32_t ditai_index) const { return ditai_index >= 0 && ditai_index < GetDitaiLength(); }
    const std::vector<int32_t>& GetNeighbour(int32_t ditai_index) const;

  private:
    std::atomic<bool> is_init_{false};
    tolvi::Rows<DiTaiConfigVO> pads_;  // changes on the main thread, between battles
};

}  // namespace game
