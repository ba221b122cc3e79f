#include "ui/rooms/room_password_ui.h"

#include <utility>

#include "app/rooms/joining.h"
#include "app/rooms/room_events.h"
#include "app/rooms/rooms.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/error_code_utils.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(RoomPasswordUI, room_text, password_input, error_text, join_button, close_button);
FIELDS(NewRoomTip, desc_text, cancel_button, ok_button);

namespace {

void OpenDoor(const RoomDoor& door) {
    if (door.has_password) {
        HallScreens::Open<RoomPasswordUI>(
            [door](RoomPasswordUI& prompt) { prompt.OpenPassword(door.room_id, door.mode); });
    } else if (door.asks_leader) {
        constexpr int32_t from_chat = 1;
        Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_SECRET_APPLY_ROOM,
                     {.type = from_chat, .value = door.room_id});
    } else {
        Join(door.mode, door.room_id);
    }
}

}  // namespace

void AskToJoin(const RoomDoor& door) {
    const RoomRules* rules = Rooms::RulesOf(door.mode);
    const bool opens_by_password = door.has_password && rules && rules->opens_by_password;
    if (!opens_by_password && IsRefused(door.mode, door.level)) return;
    if (IsStillDownloading(door.mode, door.level)) return;
    if (!door.is_new_room) return OpenDoor(door);
    HallScreens::Open<NewRoomJoinTipUI>([door](NewRoomJoinTipUI& tip) { tip.Open(door); });
}

// ---- a password

void RoomPasswordUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(join_button, Bind<&RoomPasswordUI::JoinRoom>(this));
    Listen(close_button, Bind<&RoomPasswordUI::Close>(this));
    Listen(password_input,
           Callback<void(const std::string&)>([this](const std::string&) { error_text->SetValue(""); }));
}

void RoomPasswordUI::OpenPassword(int32_t room_id, GameMode game_mode, const Callback<void()>& action) {
    room_id_ = room_id;
    game_mode_ = game_mode;
    action_ = action;
    Object().SetActive(true);
    room_text->SetValue(engine::Concat(TextOf("ROOM_NUMBER"), ' ', room_id));
    error_text->SetValue("");
    password_input->SetValueSilently("");
    password_input->Focus();
}

void RoomPasswordUI::ClosePassword() {
    Object().SetActive(false);
    if (const auto action = std::exchange(action_, {})) action();
}

void RoomPasswordUI::Close() {
    action_ = {};
    Object().SetActive(false);
}

// The dialog stays open in case the password is wrong.
void RoomPasswordUI::JoinRoom() {
    error_text->SetValue("");
    Join(game_mode_, room_id_, password_input->Value());
}

void RoomPasswordUI::JoinFinished() {
    LastAsked() = {};
    if (const auto door = HallScreens::Held<RoomPasswordUI>(); door.Active()) door->ClosePassword();
    EVENT_DEFINE::CHAT_UI_CLOSE.Raise();
}

void RoomPasswordUI::JoinRefused(const S2C_Lobby_Error& error) {
    constexpr int32_t wrong_password = 9765;
    const std::string why = ErrorCodeUtils::GetErrorCodeTips(error);
    if (const auto door = HallScreens::Held<RoomPasswordUI>(); door.Active()) door->error_text->SetValue(why);
    const AskedRoom asked = std::exchange(LastAsked(), {});
    if (error.error_code != wrong_password || asked.room <= 0)
        return UIUtils::ShowError(why, {}, "SYSTEM_TIPS_270");
    // The room has got a password since others were called there.
    HallScreens::Open<RoomPasswordUI>([=](RoomPasswordUI& opened) {
        opened.OpenPassword(asked.room, asked.mode);
        opened.error_text->SetValue(why);
    });
}

// ---- rooms for new players

void NewRoomTip::OnShow() {
    BasicUIScreen::OnShow();
    Listen(cancel_button, Bind<&NewRoomTip::Close>(this));
    Listen(ok_button, [this] {
        Close();
        if (agreed_) agreed_();
    });
}

void NewRoomTip::Ask(std::string_view text, int32_t number, const Callback<void()>& agreed) {
    agreed_ = agreed;
    Object().SetActive(true);
    desc_text->SetValue(TextOf(text, {std::to_string(number)}));
    cancel_button.SetActive(static_cast<bool>(agreed));
}

void NewRoomJoinTipUI::Open(const RoomDoor& door) {
    const UserCurrentDBVO& self = Store<UserCurrentDBVO>();
    Ask("NEW_ROOM_JOIN", self.assistMaxCount - self.assistCount, [door] { OpenDoor(door); });
}

void NewRoomTransferTipUI::Open(int32_t session_id) {
    Ask("NEW_ROOM_TRANSFER", 0, [session_id] {
        if (const RoomRules* rules = Rooms::Current()) rules->hand_over(session_id);
    });
}

void NewRoomTipUI::Open() {
    Ask("NEW_ROOM_ABOUT", 0, {});
}

}  // namespace game
