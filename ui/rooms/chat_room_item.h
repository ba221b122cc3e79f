#pragma once

#include <cstdint>

#include "app/rooms/room_call.h"
#include "config/constants/chat_from_ui.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A line of the chat in which somebody calls others into his room, whatever its mode.
class ChatRoomItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // From which page it's read, and in which channel.
    void SetData(const PlayerCard& sender, const RoomInfoVO& room, ChatFromUI from, int32_t channel);

    Widget<SceneObject> landscape_gob;
    Widget<PlayerIconItem> icon_item;
    Widget<Text> player_name, desc;
    Widget<Button> enter_room_button;
    Widget<SceneObject> room_open, room_close;

  private:
    void Watch(int32_t room);
    void RefreshRoomState();
    void JoinRoom();

    RoomInfoVO room_;
    int32_t watched_ = 0;
    ChatFromUI from_ = ChatFromUI::Null;
    int32_t channel_ = 0;
};
using PvpChatRoomItem = ChatRoomItem;

}  // namespace game
