#pragma once

#include <cstdint>

#include "app/rooms/room_call.h"
#include "config/constants/chat_channel_type.h"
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

    // Where it's read, and on which page.
    void SetData(const PlayerCard& sender, const RoomInfoVO& room, ChatFromUI from, ChatChannelType page);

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
    ChatChannelType page_ = ChatChannelType::Chat_Channel_Null;
};
using PvpChatRoomItem = ChatRoomItem;

}  // namespace game
