/*
 * Answers questions about wings, plumages, their upgrades and the costs of added buffs. Keys that
 * the table has itself are looked up in Data(), and small lists such as the level steps are
 * scanned. Rows that need three values at once, and the way from plumage to wing, go through the
 * indexes in WingIndex, which InitData fills from the table. The limits for level and quality are
 * read from the ends of their lists, so they depend on the order of the rows.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/shared.h"
#include "config/records/wings.h"

namespace game {

// The row indexes point into the table they were made from, so they are of use just as long as
// that table.
struct WingIndex {
    // By id, quality and level, as "3-2-10"; the last one counts.
    RowIndex<std::string, WingBaseAttributeVO> baseAttributelevelUpDict;
    // Has the same form of key, with the plumage's id in first place instead of the wing's.
    RowIndex<std::string, WingPlumageShowVO> plumage_show_dict;
    RowGroups<int32_t, WingPlumageQualityVO> plumage_extra_trigger_dict;  // by plumage
    RowIndex<int32_t, WingAddBuffPoolVO> addBuffPoolDict;                 // by id; the last one counts
    // Leads from a plumage_id to the id of the wing that names it.
    tolvi::OrderedMap<int32_t, int32_t> plumage_to_wing_dict;

    void InitData(const WingConfigVO& table);
};

// Wings of heroes, and their plumages. Lookups answer null, 0 or empty for what is not there.
class WingConfigManager : public tolvi::ManifestData<WingConfigManager, WingConfigVO, WingIndex> {
  public:
    const WingConfigVO& GetWingConfigVO() const { return Data(); }

    const WingVO* GetWingVOById(int32_t id) const { return Data().wing.Find(id); }
    const tolvi::RowMap<int32_t, WingVO>& GetWingVODict() const { return Data().wing; }
    // Makes a new vector of row pointers with each call. GetWingVODict hands out the stored map
    // without that work.
    std::vector<const WingVO*> GetWingVOList() const { return AllRows(Data().wing); }
    const WingPlumageVO* GetWingPlumageVOById(int32_t id) const { return Data().plumage.Find(id); }
    std::vector<const WingPlumageVO*> GetPlumageVOList() const { return AllRows(Data().plumage); }
    int32_t GetWingIdByPlumage(int32_t plumage_id) const {
        const int32_t* wing = Lookup().plumage_to_wing_dict.Find(plumage_id);
        // 0 is the sign for no wing, so it can't serve as the id of a real one.
        return wing ? *wing : 0;
    }
    // All three values have to match exactly; a level without a row isn't replaced by the nearest
    // lower one.
    const WingPlumageShowVO* GetPlumageShowVO(int32_t plumage_id, int32_t quality, int32_t level) const;

    const WingLevelUpVO* GetWingLevelUpVOByLevel(int32_t level) const {
        return FirstWhere(Data().level_up, &WingLevelUpVO::level, level);
    }
    const WingQualityUpVO* GetWingQualityUpVOByQuality(int32_t quality) const {
        return FirstWhere(Data().quality_up, &WingQualityUpVO::quality, quality);
    }
    const WingItemLevelUpVO* TryGetItemLvUpVO(int32_t id) const { return Data().item_level_up.Find(id); }
    // Reads the last row, not the greatest level, so level_up has to be in rising order. An empty
    // list gives 0.
    int32_t GetMaxLevel() const { return FieldOf(LastRow(Data().level_up), &WingLevelUpVO::level); }
    // Relies on the order of quality_up in the same way.
    int32_t GetMaxQuality() const { return FieldOf(LastRow(Data().quality_up), &WingQualityUpVO::quality); }
    // The first level that may fail to be left.
    int32_t GetQuickLevelUpMaxLevel() const {
        const auto may_fail = [](const WingLevelUpVO& row) { return row.success_percent != 100; };
        // With success of 100, 100 and 80 percent at levels 1, 2 and 3, the answer is 3. When
        // every step has 100 percent there is no match and the answer is 0, which callers must not
        // take for a level.
        return FieldOf(FirstWhere(Data().level_up, may_fail), &WingLevelUpVO::level);
    }

    const WingSkillVO* GetWingSkillVOById(int32_t id) const { return Data().skill.Find(id); }
    // A skill has its rows told apart by level, so both values are compared.
    const WingSkillLevelVO* GetWingSkillLevelVOByLevel(int32_t id, int32_t level) const {
        return FirstWhere(Data().skill_level, &WingSkillLevelVO::id, id, &WingSkillLevelVO::level, level);
    }
    const WingBaseAttributeVO* GetWingBaseAttributeVO(int32_t id, int32_t quality, int32_t level) const;
    // What the plumage triggers at this quality, from all qualities up to it.
    std::vector<int32_t> GetQualityExtraTriggerList(int32_t plumage_id, int32_t quality) const;
    const WingAddBuffPoolVO* GetWingAddBuffPoolVOById(int32_t id) const {
        // Uses the index, so of several rows with one id the last one answers, where a scan for
        // the first would give another.
        return Find(Lookup().addBuffPoolDict, id);
    }

    const tolvi::Rows<ItemRewardConfigVO>& GetAddUpCostItems() const { return Data().add_cost_items; }
    // A list of its own beside add_cost_items, so a caller picks between the two getters for the
    // price with or without locks.
    const tolvi::Rows<ItemRewardConfigVO>& GetAddUpLockCostItems() const {
        return Data().lock_add_cost_items;
    }
    int32_t GetAddBuffLimit() const { return Data().add_limit; }
    int32_t GetAddBuffLevelLimit() const { return Data().add_level_limit; }
    int32_t GetSuccessItemId() const { return Data().success_item_id; }
    int32_t GetAddSuccessRate() const { return Data().success_rate; }
    int32_t LevelProtectItemId() const { return Data().level_protect_item_id; }
    int32_t QualityProtectItemId() const { return Data().quality_protect_item_id; }
};

}  // namespace game
