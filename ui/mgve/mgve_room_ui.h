#pragma once

#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

// The room for the boss of the week.
class MGveRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, seats_text, boss_text;
    Widget<Picture> boss_icon;
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<MGVERoomSettingUI> GVE_Room_Setting_UI;

  protected:
    void Refresh(const RoomView& room) override;
};

}  // namespace game
