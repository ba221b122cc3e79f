#include "ui/mgve/mgve_room_ui.h"

#include <string>

#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "net/messages/mgve.h"

namespace game {

void MGveRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, seats_text, boss_icon, boss_note, boss_text, btn_open_room_setting,
                          GVE_Room_Setting_UI));
}

void MGveRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(btn_open_room_setting, [this] { GVE_Room_Setting_UI->Open(roomUI->Room()); });
    GVE_Room_Setting_UI->Close();
    Listen(S2C_MESSAGE_TYPE::MGVE_INFO, Bind<&MGveRoomPlayerUI::TakeBossOfTheWeek>(this));
    Server::Send(C2S_MESSAGE_TYPE::MGVE_INFO);
}

void MGveRoomPlayerUI::TakeBossOfTheWeek(const S2C_MGVEEntrance& entrance) {
    boss_of_the_week_ = entrance.info.current_boss;
    ShowNote();
}

// The leader may choose another boss, whom nobody fights for a place or a reward.
void MGveRoomPlayerUI::ShowNote() {
    const bool counts = boss_of_the_week_ == 0 || roomUI->Room().level == boss_of_the_week_;
    boss_note->SetValue(TextOf(counts ? "MGVE_BOSS" : "MGVE_PRACTICE"));
}

void MGveRoomPlayerUI::Refresh(const RoomView& room) {
    const MGveLevelCampaignConfigManager& levels = MGveLevelCampaignConfigManager::Instance();
    const MGveLevelInfo* level = levels.GetLevelInfo(room.level);
    const BossDetailsVo* boss = levels.GetBossInfoVo(room.level);
    level_name->SetValue(TextOf(FieldOf(level, &MGveLevelInfo::name)));
    seats_text->SetValue(
        TextOf("MGVE_SEATS", {std::to_string(FieldOf(level, &MGveLevelInfo::room_player_num))}));
    boss_text->SetValue(TextOf(FieldOf(boss, &BossDetailsVo::boss_id)));
    if (boss) ShowAsset(boss_icon, boss->boss_icon);
    ShowNote();
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader());
}

}  // namespace game
