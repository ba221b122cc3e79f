#pragma once

#include <cstdint>
#include <vector>

#include "app/chat/chat_lists.h"
#include "app/chat/state_poll.h"
#include "app/rooms/room_states.h"
#include "net/messages/chat_records.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// An invitation into a room of any mode, in the chat: the level, the free seats, and a button to join.
class ChatRoomItem : public BasicUIScreen {
  public:
    // Whether this line of the chat is an invitation that this client can show.
    static bool CanShow(const ChatVO& sender);

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void SetData(const ChatMessageVO& line);

    Widget<SceneObject> landscape_gob;  // of the level
    Widget<Text> player_name;           // the player who invites
    Widget<Text> room_name, count, ranks_text;
    Widget<SceneObject> assistbg;  // the room is for new players
    static constexpr size_t most_seats = 4;
    std::vector<Widget<Picture>> seats{most_seats};
    Widget<Button> enter_room_button;
    Widget<SceneObject> room_close;
    Widget<Button> open_chat_button;  // in the bar: the page of the call

  private:
    void RefreshRoomState();
    void JoinRoom();

    RoomInfoVO room_;
    StateWatch<RoomStates, int32_t> state_;
};

// The same invitation in the chat bar, in two lines.
class ChatMainRoomItem final : public ChatRoomItem {
  public:
    void SetData(const ChatLine& line) { ChatRoomItem::SetData(*line); }
};
using PvpChatRoomItem = ChatMainRoomItem;

}  // namespace game
