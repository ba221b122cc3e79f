#include "ui/mgve/mgve_room_ui.h"

#include <string>

#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"

namespace game {

void MGveRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, seats_text, boss_icon, boss_text, btn_open_room_setting,
                          GVE_Room_Setting_UI));
}

void MGveRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(btn_open_room_setting, [this] { GVE_Room_Setting_UI->Open(roomUI->Room()); });
    GVE_Room_Setting_UI->Close();
}

void MGveRoomPlayerUI::Refresh(const RoomView& room) {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const MGveLevelCampaignConfigManager& levels = MGveLevelCampaignConfigManager::Instance();
    const MGveLevelInfo* level = levels.GetLevelInfo(room.level);
    const BossDetailsVo* boss = levels.GetBossInfoVo(room.level);
    level_name->SetValue(texts.GetString(FieldOf(level, &MGveLevelInfo::name)));
    seats_text->SetValue(
        texts.GetString("MGVE_SEATS", {std::to_string(FieldOf(level, &MGveLevelInfo::room_player_num))}));
    boss_text->SetValue(texts.GetString(FieldOf(boss, &BossDetailsVo::boss_id)));
    if (boss) ShowAsset(boss_icon, boss->boss_icon);
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader());
}

}  // namespace game
