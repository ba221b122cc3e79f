#pragma once

#include "ui/gve/gve_room_setting_ui.h"
#include "ui/rewards/reward_icons.h"
#include "ui/rooms/room_screen.h"

namespace game {

// The room of a siege. Its leader can also begin alone.
class BSYZRoomPlayerUI final : public RoomScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> level_name, seats_text;
    Widget<RewardIcons> reward_icons;
    Widget<Button> btn_open_room_setting;  // for the leader
    Widget<BSYZRoomSettingUI> GVE_Room_Setting_UI;

  protected:
    void Refresh(const RoomView& room) override;
};
using BSYZRoomPlayerItem = RoomSeat;
using BSYZRoomInviteItem = RoomInviteItem;
using BSYZRoomGuildListItem = RoomInviteItem;

}  // namespace game
