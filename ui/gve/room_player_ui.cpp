#include "ui/gve/room_player_ui.h"

#include "app/stores/player/energy_and_limits.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "base/string_data.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/gve/gve_lobby_events.h"
#include "ui/rewards/buy_energy_ui.h"

namespace game {

FIELDS(RoomHallConditionItem, condition_text);

void RoomHallConditionItem::SetData(const RoomHallModel& model) {
    condition_text->SetValue(tolvi::StringData::Instance().GetString(model.title));
}

void RoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(In(current_energy_gob, current_energy_text, buy_power_button), level_name,
                          seats_text, cost_energy_text, multipleReward, hall_list, btn_open_room_setting,
                          roomSettingUI));
}

void RoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(EVENT_DEFINE::GVE_INFO_UPDATA, Bind<&RoomPlayerUI::SetEnergy>(this));
    Listen(EVENT_DEFINE::GVE_MULTIPLE_NUM,
           Callback<void(int32_t)>([this](int32_t) { Refresh(roomUI->Room()); }));
    Listen(buy_power_button, [] { BuyEnergyUI::Offer(true); });
    Listen(btn_open_room_setting, [this] { roomSettingUI->Open(roomUI->Room()); });
    roomSettingUI->Close();
    SetEnergy();
}

void RoomPlayerUI::SetEnergy() {
    current_energy_text->SetValue(engine::Concat(Store<CampaignProgress>().gveLevelInfo.energy, '/',
                                                 Store<EnergyAndLimits>().GetMaxEnergy()));
}

// The hall's levels and the weekly ones cost none.
void RoomPlayerUI::Refresh(const RoomView& room) {
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(room.level);
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    level_name->SetValue(texts.GetString(FieldOf(level, &LevelInfo::name)));
    seats_text->SetValue(
        texts.GetString("GVE_SEATS_FILLED", {std::to_string(FieldOf(level, &LevelInfo::room_player_num))}));
    const bool costs_energy =
        (Is(level, HallType::Normal) || Is(level, HallType::Prologue)) && level->energy > 0;
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader() && !Is(level, HallType::Hall));
    current_energy_gob.SetActive(!Is(level, HallType::Hall) && !Is(level, HallType::Week));
    hall_list.SetActive(Is(level, HallType::Hall));
    if (Is(level, HallType::Hall)) {
        std::vector<RoomHallModel> conditions;
        for (const std::string& condition : level->battle_condition_desc) conditions.push_back({condition});
        FillLater(
            hall_list, [this, conditions] { hall_list->SetItems(conditions); }, Then::ToStart);
    }
    multipleReward->SetLevel(room.level);
    const int32_t cost = costs_energy ? level->energy * MultipleReward::Of(room.level) : 0;
    cost_energy_text->SetValue(costs_energy ? texts.GetString("GVE_COST", {std::to_string(cost)}) : "");
}

}  // namespace game
