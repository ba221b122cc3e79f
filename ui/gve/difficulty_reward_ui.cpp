#include "ui/gve/difficulty_reward_ui.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(DifficultyRewardUI, received_gob, first_rewards, rewards);

namespace {

void Show(const Widget<RewardIcons>& icons, std::string_view reward) {
    const StageRewardInfo* info = LevelCampaignConfigManager::Instance().GetStageRewardInfo(reward);
    icons->SetShowName(false, false);
    icons->SetData(info ? RewardLists::GetAnyInfoList(info->resource_rewards, info->item_rewards)
                        : std::vector<ItemAnyInfo>());
}

}  // namespace

void DifficultyRewardUI::SetLevel(int32_t level) {
    const StageReward* stage = LevelCampaignConfigManager::Instance().GetStageRewardList(level);
    const bool is_received = Store<UserCurrentDBVO>().IsPassLevel(level);
    Show(first_rewards, FieldOf(stage, &StageReward::reward_first_win_id));
    for (const Widget<RewardItem>& item : first_rewards->item_list) item->SetGeted(is_received);
    received_gob.SetActive(is_received);
    Show(rewards, FieldOf(stage, &StageReward::reward_win_id));
}

}  // namespace game
