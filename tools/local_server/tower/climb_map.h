#pragma once

#include <cstddef>
#include <cstdint>

#include "config/records/tower.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// The ways of a climb: which nodes there are, where they lead, and what waits there.
class ClimbMap {
  public:
    ClimbMap(TowerRecord& record, const TowerConfigVO& table);

    bool HasFloor(int32_t chapter, int32_t floor) const;
    // From where the player stands.
    bool LeadsTo(int32_t node) const;
    bool IsLastNode() const;
    // A node as what it is this time. Null when it can't be that.
    const TowerLevelTypeVO* NodeOf(int32_t chapter, int32_t node, int32_t type) const;
    int32_t Argument(size_t place) const;  // of the node where the player stands; 0 without
    void Reveal(int32_t chapter, int32_t floor, tolvi::OrderedMap<int32_t, int32_t>& revealed);

  private:
    const TowerNextStepPathVO* NodeAt(int32_t chapter, int32_t node) const;

    TowerRecord& record_;
    S2C_TowerInfo& climb_;
    const TowerConfigVO& table_;
};

}  // namespace game
