#include "ui/rooms/chat_room_item.h"

#include "app/rooms/room_events.h"
#include "app/rooms/room_states.h"
#include "app/rooms/rooms.h"
#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/base/player_name.h"
#include "ui/chat/chat_ui.h"
#include "ui/rooms/room_password_ui.h"

namespace game {

FIELDS(ChatRoomItem, landscape_gob, icon_item, player_name, desc, enter_room_button, Hidden(room_open),
       Hidden(room_close));

void ChatRoomItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(enter_room_button, Bind<&ChatRoomItem::JoinRoom>(this));
    Listen(EVENT_DEFINE::REFRESH_ROOM_STATE, Bind<&ChatRoomItem::RefreshRoomState>(this));
    Watch(room_.room_id);
}

void ChatRoomItem::OnHide() {
    Watch(0);
    BasicUIScreen::OnHide();
}

void ChatRoomItem::Watch(int32_t room) {
    if (watched_ != 0) RoomStates::Instance().Ignore(watched_);
    if (room != 0) RoomStates::Instance().Watch(room);
    watched_ = room;
}

void ChatRoomItem::SetData(const PlayerCard& sender, const RoomInfoVO& room, ChatFromUI from,
                           ChatChannelType page) {
    room_ = room;
    from_ = from;
    page_ = page;
    icon_item->SetData(sender);
    ShowPlayerName(player_name, sender.name);
    const RoomRules* rules = Rooms::RulesOf(static_cast<RecordChatGameMode>(room.game_mode));
    const RoomLevel level = rules ? rules->level(room.level) : RoomLevel();
    if (landscape_gob) {
        engine::PaintedPicture::On(*landscape_gob, engine::PaintedPicture::Style::Landscape)
            .SetAddress(level.landscape);
    }
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    desc->SetValue(engine::Concat(texts.GetString("SYSTEM_TIPS_61"), ' ', texts.GetString(level.name)));
    if (Visible()) Watch(room.room_id);
    RefreshRoomState();
}

// Neither is seen until the server has told.
void ChatRoomItem::RefreshRoomState() {
    const S2C_RoomStateInfo* state = RoomStates::Instance().Find(room_.room_id);
    room_open.SetActive(state && state->state == 0);
    room_close.SetActive(state && state->state != 0);
}

void ChatRoomItem::JoinRoom() {
    constexpr int32_t nobody = -1;
    if (room_close.Active()) return ChatUI::OpenChatUIToPage(from_, page_, nobody);
    const RoomRules* rules = Rooms::RulesOf(static_cast<RecordChatGameMode>(room_.game_mode));
    AskToJoin({.mode = rules ? rules->mode : GameMode::no_in_game,
               .room_id = room_.room_id,
               .level = room_.level,
               .has_password = room_.has_password,
               .is_new_room = room_.is_new_room});
}

}  // namespace game
