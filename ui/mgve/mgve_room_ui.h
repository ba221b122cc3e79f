#pragma once

#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rooms/room_screen.h"

namespace game {

struct S2C_MGVEEntrance;

// The room for the boss of the week.
class MGveRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, seats_text, boss_note, boss_text;
    Widget<Picture> boss_icon;
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<MGVERoomSettingUI> GVE_Room_Setting_UI;

  protected:
    void Refresh(const RoomView& room) override;

  private:
    void TakeBossOfTheWeek(const S2C_MGVEEntrance& entrance);
    void ShowNote();

    int32_t boss_of_the_week_ = 0;  // 0 until the server has told
};

}  // namespace game
