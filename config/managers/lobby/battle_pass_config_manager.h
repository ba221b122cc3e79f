#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/constants/two_int.h"
#include "config/managers/lookup.h"
#include "config/records/player.h"

namespace game {

struct BattlePassIndex {
    std::vector<TwoInt> start_end_exp;  // by level

    void InitData(const BattlePassConfigVO& table);
};

// Levels count from 0.
class BattlePassConfigManager
    : public tolvi::ManifestData<BattlePassConfigManager, BattlePassConfigVO, BattlePassIndex> {
  public:
    const BattlePassConfigVO& GetBattlePassConfigVO() const { return Data(); }
    const BattlePassInfo* GetBattlePassInfoByIndex(int32_t index) const {
        return RowAt(Data().battlepass, index);
    }
    // Only for the very experience at which a level is reached.
    const BattlePassInfo* GetBattlePassInfoByExp(int32_t exp) const {
        return FirstWhere(Data().battlepass, &BattlePassInfo::exp_level_up, exp);
    }
    // The part of the progress bar that belongs to a level: from halfway below it to halfway above it.
    TwoInt GetStartEndExp(int32_t index) const { return ItemAt(Lookup().start_end_exp, index); }
    const std::vector<TwoInt>& GetParts() const { return Lookup().start_end_exp; }  // of all levels
    // Both are the same for all levels.
    static int32_t GetTotalExp(int32_t) { return 1000; }
    static int32_t GetShowRewardLevel(int32_t) { return -1; }
};

}  // namespace game
