/*
 * Builds the lookups of the endless mode and finds the level that a battle belongs to.
 */
#include "config/managers/levels/endless_level_campaign_config_manager.h"

namespace game {

void EndlessLevelCampaignIndex::InitData(const EndlessLevelCampaignConfigVO& table) {
    // Where a level, key id or item_key_id occurs twice, the later row replaces the earlier; for
    // alchemy values the earlier one stays.
    level_info_dict = LastBy(table.level_info, &EndlessLevelInfo::level);
    alchemy_quality_dict = GroupBy(table.alchemy_equip_config, &AlchemyEquipConfigVo::quality);
    alchemy_equip_level_dict = FirstBy(table.alchemy_equip_config, &AlchemyEquipConfigVo::value);
    endless_key_dict = LastBy(table.key_info, &EndlessKeyInfo::id);
    endless_key_attribute_dict =
        LastBy(table.key_attribute_random_pool, &EndlessKeyAttributeRandomPool::item_key_id);
}

int32_t EndlessLevelCampaignConfigManager::GetBattleToLevel(int32_t battle_level) const {
    const EndlessLevelToBattleVO* level =
        FirstWhere(Data().level_to_battle,
                   [&](const EndlessLevelToBattleVO& row) { return Has(row.battle_levels, battle_level); });
    return FieldOr(level, &EndlessLevelToBattleVO::level, -1);
}

}  // namespace game

INSTANCE(game::EndlessLevelCampaignConfigManager)
