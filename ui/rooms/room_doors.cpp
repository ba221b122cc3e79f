#include "ui/rooms/room_doors.h"

#include "app/rooms/joining.h"
#include "app/rooms/rooms.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(CreateRoomPopUI, room_name, room_password, creat_room_button, close_button);
FIELDS(JoinRoomUI, room_id_input, room_password_input, btn_quick, btn_join, btn_close);

std::optional<int32_t> RoomNumberIn(const engine::InputField& field) {
    int32_t room = 0;
    return engine::ParseNumber(field.Trimmed(), room) ? std::optional(room) : std::nullopt;
}

// ---- a room of one's own

void CreateRoomPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(creat_room_button, Bind<&CreateRoomPopUI::CreatRoom>(this));
    Listen(close_button, Bind<&CreateRoomPopUI::Close>(this));
}

void CreateRoomPopUI::Open(GameMode mode, int32_t level) {
    rules_ = Rooms::RulesOf(mode);
    level_ = level;
    if (!rules_) return;
    Object().SetActive(true);
    room_name->SetValue(TextOf(rules_->level(level).name));
    room_name->SetInteractable(rules_->has_names);
    room_password->SetValue("");
}

// The first record of the new room leads the player there.
void CreateRoomPopUI::CreatRoom() {
    rules_->create.send(level_, room_name->Value(), room_password->Value());
    LockUntilAnswer(creat_room_button, {rules_->create.done, rules_->create.refused});
}

// ---- somebody else's

void JoinRoomUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&JoinRoomUI::Close>(this));
    Listen(btn_quick, [this] { QuickJoin(mode_, level_, btn_quick); });
    Listen(btn_join, Bind<&JoinRoomUI::JoinRoom>(this));
}

void JoinRoomUI::Open(GameMode mode, int32_t level) {
    mode_ = mode;
    level_ = level;
    Object().SetActive(true);
    room_id_input->SetValue("");
    room_password_input->SetValue("");
}

void JoinRoomUI::QuickJoin(GameMode mode, int32_t level, const Widget<Button>& button) {
    const RoomRules* rules = Rooms::RulesOf(mode);
    if (!rules || !rules->join_any.send) return;
    rules->join_any.send(level);
    LockUntilAnswer(button, {rules->join_any.done, rules->join_any.refused});
}

void JoinRoomUI::JoinRoom() {
    if (const auto room = RoomNumberIn(*room_id_input)) Join(mode_, *room, room_password_input->Value());
}

}  // namespace game
