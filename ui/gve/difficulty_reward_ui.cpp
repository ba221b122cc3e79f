#include "ui/gve/difficulty_reward_ui.h"

#include <string>
#include <utility>
#include <vector>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "ui/base/tab_pages.h"
#include "ui/base/ui_utils.h"
#include "ui/gve/chapter_download.h"
#include "ui/gve/creat_room_ui.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

FIELDS(GveRewardIcon, rewarditem, probability_gob);
FIELDS(LevelRewardItem, title_text, received_gob, double_gob, icon_template, show_reward_button,
       hide_reward_button);
FIELDS(DifficultyRewardUI, firstbutton, wavebutton, tips_text, create_room_button, pass_gob, reward_list);

void GveRewardIcon::SetData(const ItemAnyInfo& info, bool has_name) {
    rewarditem->SetData(info);
    rewarditem->ShowName(has_name);
    probability_gob.SetActive(RewardLists::IsShowProbability(info));
}

void LevelRewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(show_reward_button, [this] { EVENT_DEFINE::GVE_REWARD_SHOW.Raise(index_, true); });
    Listen(hide_reward_button, [this] { EVENT_DEFINE::GVE_REWARD_SHOW.Raise(index_, false); });
}

void LevelRewardItem::SetData(const LevelReward& reward) {
    constexpr float with_rewards = 96, without = 44, names = 22;
    const bool can_hide = reward.index >= 0;
    index_ = reward.index;
    engine::Area& area = *engine::Area::Of(Object());
    const float height = with_rewards + (reward.has_names ? names : 0);
    area.SetSize({area.Size().x, reward.is_hidden ? without : height});
    show_reward_button.SetActive(can_hide && reward.is_hidden);
    hide_reward_button.SetActive(can_hide && !reward.is_hidden);
    title_text->SetValue(reward.title);
    received_gob.SetActive(reward.received);
    double_gob.SetActive(reward.is_double);
    const std::vector<ItemAnyInfo> seen = reward.is_hidden ? std::vector<ItemAnyInfo>() : reward.rewards;
    icons_.Show(icon_template, seen, [&](GveRewardIcon& icon, const ItemAnyInfo& info) {
        icon.SetData(info, reward.has_names);
        icon.SetReceived(reward.received);
    });
}

void DifficultyRewardUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(create_room_button, Bind<&DifficultyRewardUI::CreateRoomClick>(this));
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&DifficultyRewardUI::RefreshReward>(this));
    Listen(EVENT_DEFINE::GVE_REWARD_SHOW, Bind<&DifficultyRewardUI::SetShowReward>(this));
    SetButton();
}

void DifficultyRewardUI::SetLevel(int32_t level) {
    curlevel_ = level;
    hidden_rewards_.clear();
    if (Visible()) SetButton();
}

void DifficultyRewardUI::SetButton() {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(curlevel_);
    const bool is_week = Is(info, GVELevelType::WEEKCHALLENGE), is_hall = Is(info, GVELevelType::HALL);
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int) { RefreshReward(); };
    tabs->SetTabs({{.button = firstbutton}, {.button = wavebutton}});
    tabs->Select(static_cast<int>(is_week ? GVE_REWARD_STATE::WAVE : GVE_REWARD_STATE::FIRST));
    firstbutton.SetActive(!is_week && !is_hall);
    wavebutton.SetActive(!is_week && !is_hall);
    const bool is_passed = is_hall && Store<UserCurrentDBVO>().IsPassLevel(curlevel_);
    pass_gob.SetActive(is_passed);
    create_room_button.SetActive(is_hall && !is_passed);
    tips_text.SetActive(is_week);
    const int32_t week_count = LevelCampaignConfigManager::Instance().GetWeekChallengeCount();
    tips_text->SetValue(TextOf("SYSTEM_TIPS_1000", {std::to_string(week_count)}));
}

void DifficultyRewardUI::CreateRoomClick() {
    if (!ChapterDownload::IsThereOrAsk(LevelCampaignConfigManager::Instance().getChapterByLevel(curlevel_)))
        return;
    if (!Store<CampaignProgress>().GveIsOpenLevel(curlevel_))
        return UIUtils::ShowError(TextOf("SYSTEM_TIPS_509"));
    CreatRoomUI::CreatRoom(curlevel_, "");
    LockUntilAnswer(create_room_button, {S2C_MESSAGE_TYPE::ROOM_INFO, S2C_MESSAGE_TYPE::CREATOR_ROOM_ERROR});
}

void DifficultyRewardUI::RefreshReward() {
    Fill(Then::ToStart);
}

void DifficultyRewardUI::Fill(Then then) {
    if (curlevel_ == -1) return;
    const bool is_first = TabPages::On(this)->Selected() == static_cast<int>(GVE_REWARD_STATE::FIRST);
    LevelRewards::Rows rows = is_first ? LevelRewards::First(curlevel_) : LevelRewards::Waves(curlevel_);
    if (Is(LevelCampaignConfigManager::Instance().GetLevelInfo(curlevel_), GVELevelType::HALL)) {
        int32_t index = 0;
        for (LevelReward& row : rows) {
            row.index = index++;
            row.is_hidden = hidden_rewards_.contains(row.index);
            RewardLists::SortRewards(row.rewards);
        }
    }
    FillLater(
        reward_list, [this, rows = std::move(rows)] { reward_list->SetData(rows); }, then);
}

void DifficultyRewardUI::SetShowReward(int32_t index, bool is_show) {
    if (is_show) {
        hidden_rewards_.erase(index);
    } else {
        hidden_rewards_.insert(index);
    }
    Fill(Then::Stay);
}

}  // namespace game
