#include "ui/bsyz/bsyz_room_player_ui.h"

#include <string>

#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "ui/bsyz/bsyz_levels.h"

namespace game {

void BSYZRoomPlayerUI::ListFields(engine::FieldList& list) {
    RoomScreen::ListFields(list);
    list.Add(NAMED_FIELDS(level_name, seats_text, reward_icons, btn_open_room_setting, GVE_Room_Setting_UI));
}

void BSYZRoomPlayerUI::OnShow() {
    RoomScreen::OnShow();
    Listen(btn_open_room_setting, [this] { GVE_Room_Setting_UI->Open(roomUI->Room()); });
    GVE_Room_Setting_UI->Close();
}

void BSYZRoomPlayerUI::Refresh(const RoomView& room) {
    level_name->SetValue(BSYZLevels::NameOf(room.level));
    seats_text->SetValue(TextOf("BSYZ_SEATS", {std::to_string(BSYZLevels::RoomOf(room.level).seats)}));
    reward_icons->SetShowName(false, false);
    reward_icons->SetData(BSYZLevels::RewardsOf(room.level));
    btn_open_room_setting.SetActive(roomUI->player_self_is_leader());
}

}  // namespace game
