/*
 * Builds the lookups by level, type and battle level for three of the lobby's level tables.
 */
#include "config/managers/levels/level_campaign_config_managers.h"

namespace game {

void LevelCampaignIndex::InitData(const LevelCampaignConfigVO& table) {
    // A later row of the same level replaces an earlier one, while the two groups below keep all
    // rows that share a key.
    level_info_dict = LastBy(table.level_info, &LevelInfo::level);
    final_damage_award_dic = GroupBy(table.final_damage_reward_info, &FinalDamageRewardInfo::level);
    secret_talent_dic = GroupBy(table.secret_diction_talent_up, &SecretDictionTalentUp::type);
}

void PrologueLevelCampaignIndex::InitData(const PrologueLevelCampaignConfigVO& table) {
    level_info_dict = LastBy(table.level_info, &PrologueLevelInfo::level);
}

void MGveLevelCampaignIndex::InitData(const MGveLevelCampaignConfigVO& table) {
    // Expects one boss row per battle level, unlike the level tables above, where repeats are
    // settled by order.
    boss_dict = UniqueBy(table.boss_details, &BossDetailsVo::level);
}

}  // namespace game

INSTANCE(game::BSYZLevelCampaignConfigManager)
INSTANCE(game::JSKPLevelCampaignConfigManager)
INSTANCE(game::LevelCampaignConfigManager)
INSTANCE(game::MGveLevelCampaignConfigManager)
INSTANCE(game::SinglePrologueLevelCampaignConfigManager)
INSTANCE(game::StoryLevelCampaignConfigManager)
INSTANCE(game::YLQYLevelCampaignConfigManager)
