#include "ui/gve/level_rewards.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/number_texts.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/constants/privileges.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"

namespace game {

namespace {

using AnyInfos = std::vector<ItemAnyInfo>;

// Reads the rewards of a level. Levels that are played alone have tables of their own.
class RewardTable {
  public:
    explicit RewardTable(int32_t level)
        : info_(LevelCampaignConfigManager::Instance().GetLevelInfo(level)),
          stage_(Is(info_, GVELevelType::SINGLE_PROLOGUE)
                     ? SinglePrologueLevelCampaignConfigManager::Instance().GetStageRewardList(level)
                     : LevelCampaignConfigManager::Instance().GetStageRewardList(level)) {}

    // Null for a level without rewards.
    const StageReward* Stage() const { return stage_; }
    const StageRewardInfo* Find(const std::string& id) const {
        return Is(info_, GVELevelType::SINGLE_PROLOGUE)
                   ? SinglePrologueLevelCampaignConfigManager::Instance().GetStageRewardInfo(id)
                   : LevelCampaignConfigManager::Instance().GetStageRewardInfo(id);
    }
    bool IsOfWeek() const { return Is(info_, GVELevelType::WEEKCHALLENGE); }

  private:
    const LevelInfo* info_;
    const StageReward* stage_;
};

AnyInfos RewardsOf(const StageRewardInfo& reward) {
    return RewardLists::GetAnyInfoList(reward.resource_rewards, reward.item_rewards);
}
AnyInfos Cleared(AnyInfos list) {
    RewardLists::ListClearRepeat(list);
    return list;
}

const S2C_GVELevelInfo* ProgressIn(int32_t level) {
    const std::vector<S2C_GVELevelInfo>& levels = Store<CampaignProgress>().gveLevelInfo.level_infos;
    const auto found = std::ranges::find(levels, level, &S2C_GVELevelInfo::level);
    return found == levels.end() ? nullptr : &*found;
}

// Adds the things that the star map gives in addition.
void AddStarMap(AnyInfos& list) {
    const auto effect = Store<HeroCollection>().GetStarMapEffectByType(TalentEffects::more_rewards);
    if (!effect || !effect->effect_vo) return;
    for (ItemAnyInfo& info : list) {
        if (Has(effect->effect_vo->limit_param, info.item_id))
            info.item_count += TalentEffects::PartOf(info.item_count, effect->effect_vo, effect->count);
    }
}

// Whether the reward is doubled: for some players that's so in the first victory of a week.
bool IsDouble(const RewardTable& table) {
    return table.IsOfWeek() && Store<CampaignProgress>().gveLevelInfo.week_challenge_times == 0 &&
           ShopConfigManager::Instance().GetHeroPrivilege(Store<UserCurrentDBVO>().god_level,
                                                          ForGods::double_week) > 0;
}

}  // namespace

LevelRewards::Rows LevelRewards::First(int32_t level) {
    const RewardTable table(level);
    if (!table.Stage()) return {};
    Rows rows;
    if (const StageRewardInfo* reward = table.Find(table.Stage()->reward_first_win_id)) {
        rows.push_back({.title = TextOf("SYSTEM_TIPS_554"),
                        .rewards = Cleared(RewardsOf(*reward)),
                        .received = Store<UserCurrentDBVO>().IsPassLevel(level),
                        .has_names = true});
    }
    const S2C_GVELevelInfo* progress = ProgressIn(level);
    for (const std::string& id : table.Stage()->first_wave_id) {
        const StageRewardInfo* reward = table.Find(id);
        if (!reward) continue;
        rows.push_back({.title = TextOf("SYSTEM_TIPS_555", {std::to_string(reward->wave_min)}),
                        .rewards = Cleared(RewardsOf(*reward)),
                        .received = progress && Has(progress->received_stages, reward->wave_min),
                        .has_names = true});
    }
    return rows;
}

LevelRewards::Rows LevelRewards::Waves(int32_t level) {
    const RewardTable table(level);
    if (!table.Stage()) return {};
    Rows rows;
    const bool is_double = IsDouble(table);
    for (const std::string& id : table.Stage()->wave_show_id) {
        const StageRewardInfo* reward = table.Find(id);
        if (!reward) continue;
        AnyInfos list = RewardsOf(*reward);
        if (!table.IsOfWeek()) AddStarMap(list);
        rows.push_back({.title = engine::Concat(reward->wave_max, TextOf("SYSTEM_TIPS_38")),
                        .rewards = Cleared(std::move(list)),
                        .is_double = is_double});
    }
    if (rows.empty()) return rows;
    const StageRewardInfo* victory = table.Find(table.Stage()->wave_show_id.back());
    if (victory) {
        rows.insert(rows.begin(), {.title = TextOf("SYSTEM_TIPS_556"),
                                   .rewards = Cleared(RewardsOf(*victory)),
                                   .is_double = is_double});
    }
    return rows;
}

LevelRewards::Rows LevelRewards::FinalDamage(int32_t level, bool is_first) {
    Rows rows;
    const engine::BigInt paid = GetFinalDamageValue(level);
    for (const FinalDamageRewardInfo* tier :
         LevelCampaignConfigManager::Instance().GetFinalDamageAward(level)) {
        rows.push_back(
            {.title = TextOf("GVE_FINAL_FIRST_AWARD_STR") + NumberTexts::GetSimpleValue(tier->damage),
             .rewards = RewardLists::GetFinalDamageUIAwardAnyInfoList(*tier, is_first),
             .received = is_first && tier->damage <= paid,
             .has_names = true});
    }
    return rows;
}

engine::BigInt LevelRewards::GetFinalDamageValue(int32_t level) {
    const S2C_GVELevelInfo* progress = ProgressIn(level);
    return progress ? progress->drawn_damage : engine::BigInt();
}

}  // namespace game
