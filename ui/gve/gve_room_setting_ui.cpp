#include "ui/gve/gve_room_setting_ui.h"

#include <algorithm>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/text/text_of.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/rooms_records.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GVERoomSettingUI, room_id, room_chapter_name, room_name, room_password,
       Hidden(In(level_gob, dropdown)), btn_update, btn_close);

namespace {

std::string NameOf(int32_t level) {
    const RoomRules* rules = Rooms::Current();
    return rules ? TextOf(rules->level(level).name) : std::string();
}

}  // namespace

void GVERoomSettingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GVERoomSettingUI::Close>(this));
    Listen(btn_update, Bind<&GVERoomSettingUI::UpdateData>(this));
    Listen(dropdown, Bind<&GVERoomSettingUI::UpdateChooseLevel>(this));
    if (const RoomRules* rules = Rooms::Current()) {
        Listen(Reply<>{rules->modify.done}, Bind<&GVERoomSettingUI::Close>(this));
        Listen(Reply<S2C_Lobby_Error>{rules->modify.refused}, &UIUtils::ShowRefusal);
    }
    const auto select = Bind<&GVERoomSettingUI::OnSelect>(this);
    room_password->focused.Add(select);
    WhenItEnds([field = room_password, select] { field->focused.Remove(select); });
}

void GVERoomSettingUI::Open(const RoomView& room) {
    const RoomRules* rules = Rooms::Current();
    const RoomLevel level = rules ? rules->level(room.level) : RoomLevel();
    level_ = room.level;
    room_id->SetValue(engine::Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id));
    room_chapter_name->SetValue(TextOf(level.chapter));
    room_name->SetValue(room.room_name.empty() ? TextOf(level.name) : room.room_name);
    levels_ = rules && rules->levels ? rules->levels() : std::vector<int32_t>();
    std::vector<std::string> names;
    for (const int32_t offered : levels_) names.push_back(NameOf(offered));
    level_gob.SetActive(levels_.size() > 1);
    dropdown->SetOptions(std::move(names));
    dropdown->SetValueSilently(static_cast<int>(std::ranges::find(levels_, level_) - levels_.begin()));
    room_password->SetValue("");
    room_password->SetPlaceholder(!room.has_password ? TextOf("SYSTEM_TIPS_41")
                                  : room.pwd.empty() ? "********"
                                                     : room.pwd);
    is_update_password_ = false;
    Object().SetActive(true);
}

// The player has touched the field for the password: if he leaves it empty, everybody may come in.
void GVERoomSettingUI::OnSelect() {
    room_password->SetPlaceholder(TextOf("SYSTEM_TIPS_41"));
    is_update_password_ = true;
}

// The room's name follows the boss, unless the leader has given it another one.
void GVERoomSettingUI::UpdateChooseLevel(int option) {
    const int32_t before = std::exchange(level_, ItemAt(levels_, option));
    if (room_name->Value() == NameOf(before)) room_name->SetValue(NameOf(level_));
    EVENT_DEFINE::GVE_ROOM_UPDATE_LEVEL.Raise(level_);
}

// The answer needs no handler here: the next record of the room shows the changes.
void GVERoomSettingUI::UpdateData() {
    const RoomRules* rules = Rooms::Current();
    if (!rules || !rules->modify.send) return;
    rules->modify.send({.name = room_name->Value(),
                        .password = room_password->Value(),
                        .level = level_,
                        .password_modifyed = is_update_password_});
    LockUntilAnswer(btn_update, {rules->modify.done, rules->modify.refused});
}

}  // namespace game
