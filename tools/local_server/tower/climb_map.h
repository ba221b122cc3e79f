#pragma once

#include <cstddef>
#include <cstdint>

#include "config/managers/levels/tower_config_manager.h"
#include "config/records/tower.h"
#include "tools/local_server/tower/tower_record.h"

namespace game {

// The map of a climb: its nodes, the ways between them, and what is on each node.
class ClimbMap {
  public:
    ClimbMap(TowerRecord& record, const TowerConfigVO& table);

    bool HasFloor(int32_t chapter, int32_t floor) const;
    // Whether a way leads there from the player's node.
    bool LeadsTo(int32_t node) const;
    bool IsLastNode() const;
    // The row of a node with the type that was drawn for it; null if it can't have this type.
    const TowerLevelTypeVO* NodeOf(int32_t chapter, int32_t node, int32_t type) const;
    int32_t Argument(size_t place) const;  // of the node where the player stands; 0 without
    void Reveal(int32_t chapter, int32_t floor, tolvi::OrderedMap<int32_t, int32_t>& revealed);

  private:
    const tolvi::Rows<TowerNextStepPathVO>* Nodes() const;
    const TowerNextStepPathVO* NodeAt(int32_t chapter, int32_t node) const;

    TowerRecord& record_;
    S2C_TowerInfo& climb_;
    const TowerConfigVO& table_;
    TowerIndex of_teams_;
};

}  // namespace game
