#pragma once

#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

// The room of a small team. Its leader also chooses whether the players fight together or each for himself.
class YLQYRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, level_desc;
    Widget<SceneObject> battle_type_gob;  // for the leader
    Widget<Button> change_battle_button;
    Widget<SceneObject> cooperation_gob, separately_gob;
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<YLQYRoomSettingUI> roomSettingUI;

  protected:
    void Refresh(const RoomView& room) override;
};
using YLQYRoomPlayerItem = RoomSeat;
using YLQYRoomInviteItem = RoomInviteItem;

}  // namespace game
