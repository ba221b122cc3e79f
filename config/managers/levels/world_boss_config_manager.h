/*
 * Answers by battle level which boss is fought and which steps of damage award go with it. The
 * boss is found through an index on the level field of its row, while the award steps are taken
 * straight from damage_award with the same number.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/events.h"
#include "config/records/mode_campaigns.h"

namespace game {

struct WorldBossIndex {
    RowIndex<int32_t, BossDetailsVo> bosses;  // by battle level

    void InitData(const WorldBossVO& table) { bosses = UniqueBy(table.boss_details, &BossDetailsVo::level); }
};

// Bosses, and the rewards for the damage done to them.
class WorldBossConfigManager
    : public tolvi::ManifestData<WorldBossConfigManager, WorldBossVO, WorldBossIndex> {
  public:
    const BossDetailsVo* GetWorldBossInfoVo(int32_t battle_level) const {
        return Find(Lookup().bosses, battle_level);
    }
    // The caller owns the vector but not the rows it points to.
    std::vector<const DamageAwardVo*> GetWorldBossRankReward(int32_t pve_battle_level) const {
        return AllRows(Steps(pve_battle_level));
    }
    // The index counts from 0 within the steps of this level, up to GetWorldBossRankRewardLength
    // minus 1.
    const DamageAwardVo* GetWorldBossRankReward(int32_t pve_battle_level, int32_t index) const {
        return Required(Steps(pve_battle_level), index);
    }
    int32_t GetWorldBossRankRewardLength(int32_t pve_battle_level) const {
        return static_cast<int32_t>(Steps(pve_battle_level).Count());
    }
    int32_t GetWorldBossBattleNum() const { return Data().num; }

  private:
    // All three reward getters go through here, so a count and an index always refer to the same
    // list.
    const tolvi::Rows<DamageAwardVo>& Steps(int32_t pve_battle_level) const {
        return ItemAt(Data().damage_award, pve_battle_level);
    }
};

}  // namespace game
