/*
 * Gives the paths, scores and replacements of the tower out of its table, without an index.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/tower.h"

namespace game {

// The tower where all players get the same heroes.
class FairTowerConfigManager : public tolvi::ManifestData<FairTowerConfigManager, FairTowerConfigVO> {
  public:
    // Only the first list of next_step_path is used. Its rows are filtered by chapter into a new
    // vector, empty when none match.
    std::vector<const TowerNextStepPathVO*> GetTowerNextStepPath(int32_t chapter) const {
        return AllWhere(ItemAt(Data().next_step_path, 0), &TowerNextStepPathVO::chapter, chapter);
    }
    const TowerScoreInfoVO* GetScoreInfoVO(int32_t type) const { return Required(Data().score_info, type); }
    const std::vector<std::vector<int32_t>>& GetReplace() const { return Data().replace; }
};

}  // namespace game
