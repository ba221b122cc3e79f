#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/hero_growth.h"
#include "config/records/shared.h"

namespace game {

struct HeroEquipPartIndex {
    // By hero and part; the last one counts.
    tolvi::OrderedMap<int32_t, RowIndex<int32_t, HeroEquipPartPropertyVO>> hero_part_property;

    void InitData(const HeroEquipPartVO& table) {
        for (const HeroEquipPartPropertyVO& row : table.part_property) {
            hero_part_property[row.hero_id][row.part] = &row;
        }
    }
};

// The equipment parts of heroes, which have levels of their own.
class HeroEquipPartConfigManager
    : public tolvi::ManifestData<HeroEquipPartConfigManager, HeroEquipPartVO, HeroEquipPartIndex> {
  public:
    // The step up from a part level.
    const HeroEquipPartLevelUpVO* GetLevelUpVO(int32_t level) const {
        return Required(Data().level_up, level);
    }
    int32_t GetMaxLevel() const { return FieldOf(LastRow(Data().level_up), &HeroEquipPartLevelUpVO::level); }
    const HeroEquipPartPropertyVO* TryGetPropertyVO(int32_t hero_id, int32_t part) const {
        const auto* parts = Lookup().hero_part_property.Find(hero_id);
        return parts ? Find(*parts, part) : nullptr;
    }
    const HeroEquipPartBuffPoolVO* TryGetBuffVO(int32_t id) const { return Data().buff_pool.Find(id); }
    const tolvi::Rows<HeroEquipPartLevelBuffVO>& GetLevelBuffVOs() const { return Data().level_buff; }
};

// The resonance of heroes: its levels, and the slots that heroes take part in.
class HeroResonanceConfigManager : public tolvi::ManifestData<HeroResonanceConfigManager, HeroResonanceVO> {
  public:
    int32_t GetMainSlotNum() const { return Data().main_slot_num; }
    int32_t GetNeedHeroLevel() const { return Data().max_level; }
    const tolvi::RowMap<int32_t, HeroResonanceLevelUpVO>& GetResonanceLevelUp() const {
        return Data().level_up;
    }
    const HeroResonanceLevelUpVO* TryGetResonanceLevel(int32_t level) const {
        return Data().level_up.Find(level);
    }
    const HeroResonanceSubSlotUnlock* TryGetSubSlotUnlock(int32_t slot) const {
        return Data().sub_slot_unlock.Find(slot);
    }
    const std::vector<int32_t>& GetSubSlotList() const { return Data().sub_slot_unlock.Keys(); }
    const tolvi::Rows<ResourceCountVO>& GetReplaceCostRes() const { return Data().replace_cost_resource; }
    const tolvi::Rows<ItemRewardConfigVO>& GetReplaceCostItem() const { return Data().replace_cost_items; }
};

}  // namespace game
