#include "ui/gve/room_level_ui.h"

#include <algorithm>
#include <utility>

#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/utils.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/gve.h"
#include "ui/gve/gve_lobby_events.h"

namespace game {

using engine::Concat;

FIELDS(RoomLevelRewardItem, wave_text, reward_icons, reached_gob, received_gob);
FIELDS(RoomLevelUI, close_button, left_button, right_button, level_text, level_name, reward_list);
FIELDS(RoomLevelSelectItem, choose_button, level_text, level_name, lock_gob);

namespace {

const LevelCampaignConfigManager& Levels() {
    return LevelCampaignConfigManager::Instance();
}

}  // namespace

void RoomLevelRewardItem::SetData(const LevelStage& stage) {
    const auto& [first, last] = std::pair(stage.reward.wave_min, stage.reward.wave_max);
    const std::string waves = first == last ? Concat(last) : Concat(first, '-', last);
    wave_text->SetValue(Concat(waves, TextOf("SYSTEM_TIPS_38")));
    reward_icons->SetData(stage.reward.resource_rewards, stage.reward.item_rewards);
    reached_gob.SetActive(stage.is_reached && !stage.is_received);
    received_gob.SetActive(stage.is_received);
}

// ---- one level

void RoomLevelUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&RoomLevelUI::Close>(this));
    Listen(left_button, [this] { Turn(-1); });
    Listen(right_button, [this] { Turn(1); });
    Listen(S2C_MESSAGE_TYPE::GVE_INFO, Bind<&RoomLevelUI::Take>(this));
}

void RoomLevelUI::Open(const S2C_GVEInfo& gve_info, int32_t level) {
    Object().SetActive(true);
    current_level_ = level;
    Take(gve_info);
}

void RoomLevelUI::Take(const S2C_GVEInfo& gve_info) {
    level_infos_ = gve_info.level_infos;
    Draw();
}

void RoomLevelUI::Turn(int32_t by) {
    const auto count = static_cast<int32_t>(Levels().GetLevelInfos().Count());
    current_level_ = std::clamp(current_level_ + by, 1, std::max(count, 1));
    Draw();
}

// For a level without a record, the player has reached nothing.
void RoomLevelUI::Draw() {
    const LevelInfo* level = Levels().GetLevelInfo(current_level_);
    level_text->SetValue(Concat(current_level_));
    level_name->SetValue(TextOf(FieldOf(level, &LevelInfo::name)));
    const auto found = std::ranges::find(level_infos_, current_level_, &S2C_GVELevelInfo::level);
    const S2C_GVELevelInfo reached = found == level_infos_.end() ? S2C_GVELevelInfo() : *found;
    std::vector<LevelStage> stages;
    if (const StageReward* rewards = Levels().GetStageRewardList(current_level_)) {
        for (const std::string& id : rewards->wave_show_id) {
            const StageRewardInfo* reward = Levels().GetStageRewardInfo(id);
            if (!reward) continue;
            stages.push_back({*reward, std::ranges::count(reached.received_stages, reward->wave_max) > 0,
                              reached.max_stage >= reward->wave_max});
        }
    }
    FillLater(
        reward_list, [this, stages = std::move(stages)] { reward_list->SetData(stages); }, Then::ToStart);
}

// ---- one of several

void RoomLevelSelectItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, [this] {
        if (!Store<CampaignProgress>().GveIsOpenLevel(level_)) return;
        EVENT_DEFINE::GVE_ROOM_CHOOSE_LEVEL.Raise(level_);
        EVENT_DEFINE::CREATE_ROOM_CHOOSE_LEVEL.Raise(level_);
    });
    Listen(EVENT_DEFINE::GVE_ROOM_CHOOSE_LEVEL, Bind<&RoomLevelSelectItem::ShowChoice>(this));
}

void RoomLevelSelectItem::SetData(int32_t level) {
    level_ = level;
    level_text->SetValue(Concat(level));
    level_name->SetValue(TextOf(FieldOf(Levels().GetLevelInfo(level), &LevelInfo::name)));
    lock_gob.SetActive(!Store<CampaignProgress>().GveIsOpenLevel(level));
    ShowChoice(choose_level_);
}

void RoomLevelSelectItem::ShowChoice(int32_t level) {
    choose_level_ = level;
    choose_button->SetStyle(level == level_ ? Button::Style::Chosen : Button::Style::Row);
}

}  // namespace game
