#include "ui/gve/difficulty_reward_ui.h"

#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/progress_events.h"
#include "app/text/reward_lists.h"
#include "base/string_data.h"
#include "engine/templates/fields.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(GveRewardIcon, rewarditem, probability_gob);
FIELDS(LevelRewardItem, title_text, received_gob, double_gob, icon_template);
FIELDS(DifficultyRewardUI, firstbutton, wavebutton, tips_text, reward_list);

void GveRewardIcon::SetData(const ItemAnyInfo& info) {
    rewarditem->SetData(info);
    rewarditem->ShowName(false);
    probability_gob.SetActive(RewardLists::IsShowProbability(info));
}

void LevelRewardItem::SetData(const LevelReward& reward) {
    title_text->SetValue(reward.title);
    received_gob.SetActive(reward.received);
    double_gob.SetActive(reward.is_double);
    icons_.Show(icon_template, reward.rewards, [&](GveRewardIcon& icon, const ItemAnyInfo& info) {
        icon.SetData(info);
        icon.SetReceived(reward.received);
    });
}

void DifficultyRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&DifficultyRewardUI::RefreshReward>(this));
    SetButton();
}

void DifficultyRewardUI::SetLevel(int32_t level) {
    curlevel_ = level;
    if (Visible()) SetButton();
}

void DifficultyRewardUI::SetButton() {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(curlevel_);
    const bool is_week = Is(info, HallType::Week), is_hall = Is(info, HallType::Hall);
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int) { RefreshReward(); };
    tabs->SetTabs({{.button = firstbutton}, {.button = wavebutton}});
    tabs->Select(static_cast<int>(is_week ? GVE_REWARD_STATE::WAVE : GVE_REWARD_STATE::FIRST));
    firstbutton.SetActive(!is_week && !is_hall);
    wavebutton.SetActive(!is_week && !is_hall);
    tips_text.SetActive(is_week || is_hall);
    tips_text->SetValue(
        tolvi::StringData::Instance().GetString(is_week ? "SYSTEM_TIPS_1000" : "GVE_HALL_ONCE"));
}

void DifficultyRewardUI::RefreshReward() {
    if (curlevel_ == -1) return;
    const bool is_first = TabPages::On(this)->Selected() == static_cast<int>(GVE_REWARD_STATE::FIRST);
    FillLater(
        reward_list,
        [this, rows = is_first ? LevelRewards::First(curlevel_) : LevelRewards::Waves(curlevel_)] {
            reward_list->SetData(rows);
        },
        Then::ToStart);
}

}  // namespace game
