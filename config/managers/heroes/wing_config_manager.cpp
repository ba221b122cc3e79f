#include "config/managers/heroes/wing_config_manager.h"

namespace game {
namespace {

std::string Key(int32_t id, int32_t quality, int32_t level) {
    return engine::Concat(id, "-", quality, "-", level);
}

}  // namespace

void WingIndex::Build(const WingConfigVO& table) {
    ForEachRow(table.base_attribute, [&](const WingBaseAttributeVO& row) {
        baseAttributelevelUpDict[Key(row.id, row.quality, row.level)] = &row;
    });
    ForEachRow(table.plumage_show, [&](const WingPlumageShowVO& row) {
        plumage_show_dict[Key(row.plumage_id, row.quality, row.level)] = &row;
    });
    plumage_extra_trigger_dict = GroupBy(table.plumage_quality, &WingPlumageQualityVO::id);
    addBuffPoolDict = LastBy(table.add_buff_pool, &WingAddBuffPoolVO::id);
    ForEachRow(table.wing,
               [&](int32_t id, const WingVO& wing) { plumage_to_wing_dict[wing.plumage_id] = id; });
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
        if (row->quality <= quality && row->extra_trigger_id != -1) triggers.push_back(row->extra_trigger_id);
    }
    return triggers;
}

}  // namespace game

INSTANCE(game::WingConfigManager)
