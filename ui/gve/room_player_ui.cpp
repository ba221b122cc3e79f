#include "ui/gve/room_player_ui.h"

#include <string>
#include <utility>

#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/canvases/hall_screens.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/gve/level_choice.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/rooms/room_password_ui.h"
#include "ui/team_preparation/skills/pet_use_skill_ui.h"

namespace game {

FIELDS(RoomHallConditionItem, condition_text);

void RoomHallConditionItem::SetData(const RoomHallModel& model) {
    condition_text->SetValue(TextOf(model.title));
}

void RoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(In(current_energy_gob, current_energy_text, buy_power_button), level_name,
                          seats_text, cost_energy_text, multipleReward, victoryReward, hall_list,
                          In(week_challenge_gob, week_challenge_count_text),
                          In(newroomtips_bg, newroomtips_reward), btn_open_room_setting, roomSettingUI));
}

void RoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Callback<void()>([this] { Refresh(roomUI->Room()); }));
    Listen(EVENT_DEFINE::GVE_MULTIPLE_NUM,
           Callback<void(int32_t)>([this](int32_t) { Refresh(roomUI->Room()); }));
    Listen(buy_power_button, [] { BuyEnergyUI::Offer(true); });
    Listen(btn_open_room_setting, [this] { roomSettingUI->Open(roomUI->Room()); });
    roomSettingUI->Close();
    new_room_ = 0;
    recommended_.Forget();
    SetEnergy();
    PetUseSkillUI::CheckSkillItemNum(GameMode::gve);
}

void RoomPlayerUI::SetEnergy() {
    const int32_t energy = Store<CampaignProgress>().gveLevelInfo.energy;
    current_energy_text->SetValue(engine::Concat(energy, '/', Store<EnergyAndLimits>().GetMaxEnergy()));
    MultipleReward::TellCost(cost_energy_text, roomUI->Room().level);
}

void RoomPlayerUI::Refresh(const RoomView& room) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(room.level);
    level_name->SetValue(TextOf(FieldOf(level, &LevelInfo::name)));
    seats_text->SetValue(
        TextOf("GVE_SEATS_FILLED", {std::to_string(FieldOf(level, &LevelInfo::room_player_num))}));
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader() && !Is(level, GVELevelType::HALL));
    current_energy_gob.SetActive(!Is(level, GVELevelType::HALL) && !Is(level, GVELevelType::WEEKCHALLENGE));
    hall_list.SetActive(Is(level, GVELevelType::HALL));
    if (Is(level, GVELevelType::HALL)) {
        std::vector<RoomHallModel> conditions;
        for (const std::string& condition : level->battle_condition_desc) conditions.push_back({condition});
        FillLater(
            hall_list, [this, conditions] { hall_list->SetItems(conditions); }, Then::ToStart);
    }
    week_challenge_gob.SetActive(Is(level, GVELevelType::WEEKCHALLENGE));
    week_challenge_count_text->SetValue(
        engine::Concat(LevelChoice::WeekAttemptsLeft(), '/',
                       LevelCampaignConfigManager::Instance().GetWeekChallengeCount()));
    ShowHelp(room);
    // Shows the reward for the first victory, which is higher, or that for each victory once the player has
    // it.
    LevelRewards::Rows rewards = LevelRewards::First(room.level);
    if (rewards.empty() || rewards.front().received) rewards = LevelRewards::Waves(room.level);
    victoryReward.SetActive(!rewards.empty());
    if (!rewards.empty()) {
        rewards.front().has_names = false;  // for which there is no room below them
        victoryReward->SetData(rewards.front());
    }
    recommended_.CheckRecommondTips(*this, room.level);
    multipleReward->SetLevel(room.level);
    SetEnergy();
}

// Helping a new player brings more, the further they come together.
void RoomPlayerUI::ShowHelp(const RoomView& room) {
    const bool was_new = std::exchange(new_room_, room.is_new_room ? room.room_id : 0) == room.room_id;
    if (was_new && !room.is_new_room) HallScreens::Open<NewRoomTipUI>([](NewRoomTipUI& tip) { tip.Open(); });
    const UserCurrentDBVO& self = Store<UserCurrentDBVO>();
    const bool is_paid =
        room.is_new_room && !roomUI->player_self_is_leader() && self.assistMaxCount > self.assistCount;
    newroomtips_bg.SetActive(is_paid);
    seats_text.SetActive(!is_paid);  // in its place
    std::string waves, rewards;
    for (const AssistReward& row : LevelCampaignConfigManager::Instance().GetAssistreward()) {
        if (row.resource_rewards.Empty()) continue;
        waves += engine::Concat(waves.empty() ? "" : "/", row.wave);
        rewards += engine::Concat(rewards.empty() ? "" : "/", row.resource_rewards[0].count);
    }
    newroomtips_reward->SetValue(TextOf("NEW_ROOM_REWARDS", {waves, rewards}));
}

}  // namespace game
