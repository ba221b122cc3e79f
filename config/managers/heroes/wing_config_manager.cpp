/*
 * Fills the wing indexes and answers from them. Rows known by id, quality and level are stored
 * under one joined string, and Key makes that string both for storing and for finding, so the two
 * sides can't drift apart.
 */
#include "config/managers/heroes/wing_config_manager.h"

namespace game {
namespace {

// The dashes keep the numbers apart. Without them 1, 12, 3 and 11, 2, 3 would both read 1123.
std::string Key(int32_t id, int32_t quality, int32_t level) {
    return engine::Concat(id, "-", quality, "-", level);
}

}  // namespace

void WingIndex::InitData(const WingConfigVO& table) {
    for (const WingBaseAttributeVO& row : table.base_attribute) {
        // Stores the address of the row, not a copy, so the table has to stay where it is while
        // the index is in use.
        baseAttributelevelUpDict[Key(row.id, row.quality, row.level)] = &row;
    }
    for (const WingPlumageShowVO& row : table.plumage_show) {
        plumage_show_dict[Key(row.plumage_id, row.quality, row.level)] = &row;
    }
    plumage_extra_trigger_dict = GroupBy(table.plumage_quality, &WingPlumageQualityVO::id);
    addBuffPoolDict = LastBy(table.add_buff_pool, &WingAddBuffPoolVO::id);
    for (const auto& [id, wing] : table.wing) {
        // When two wings name the same plumage, the later one in the map replaces the earlier.
        plumage_to_wing_dict[wing.plumage_id] = id;
    }
}

const WingPlumageShowVO* WingConfigManager::GetPlumageShowVO(int32_t plumage_id, int32_t quality,
                                                             int32_t level) const {
    return Find(Lookup().plumage_show_dict, Key(plumage_id, quality, level));
}

const WingBaseAttributeVO* WingConfigManager::GetWingBaseAttributeVO(int32_t id, int32_t quality,
                                                                     int32_t level) const {
    return Find(Lookup().baseAttributelevelUpDict, Key(id, quality, level));
}

std::vector<int32_t> WingConfigManager::GetQualityExtraTriggerList(int32_t plumage_id,
                                                                   int32_t quality) const {
    std::vector<int32_t> triggers;
    for (const WingPlumageQualityVO* row : FindAll(Lookup().plumage_extra_trigger_dict, plumage_id)) {
        // For quality 3, rows of quality 1, 2 and 3 count and a row of 4 doesn't. -1 marks a row
        // without a trigger. Triggers that occur twice are kept twice.
        if (row->quality <= quality && row->extra_trigger_id != -1) triggers.push_back(row->extra_trigger_id);
    }
    return triggers;
}

}  // namespace game

INSTANCE(game::WingConfigManager)
