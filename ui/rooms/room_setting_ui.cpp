#include "ui/rooms/room_setting_ui.h"

#include "base/string_data.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(RoomSettingUI, room_id, room_chapter_name, room_name, room_password, btn_update, btn_close);

namespace {

namespace answer = S2C_MESSAGE_TYPE;
constexpr auto renamed = {answer::MODIFY_GVE_ROOM_INFO, answer::YING_LING_MODIFY_ROOM_INFO};
constexpr auto refused = {answer::MODIFY_GVE_ROOM_INFO_ERROR, answer::YING_LING_MODIFY_ROOM_INFO_ERROR};

std::string TextOf(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

}  // namespace

void RoomSettingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&RoomSettingUI::Close>(this));
    Listen(btn_update, Bind<&RoomSettingUI::UpdateData>(this));
    for (const auto reply : renamed) Listen(reply, Bind<&RoomSettingUI::Close>(this));
    for (const auto reply : refused) Listen(reply, &UIUtils::ShowRefusal);
    const auto select = Bind<&RoomSettingUI::OnSelect>(this);
    room_password->focused.Add(select);
    WhenItEnds([field = room_password, select] { field->focused.Remove(select); });
}

void RoomSettingUI::Open(const RoomRules& rules, const RoomView& room) {
    const RoomLevel level = rules.level(room.level);
    rules_ = &rules;
    level_ = room.level;
    room_id->SetValue(engine::Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id));
    room_chapter_name->SetValue(TextOf(level.chapter));
    room_name->SetValue(room.room_name.empty() ? TextOf(level.name) : room.room_name);
    room_password->SetValue("");
    room_password->SetPlaceholder(room.has_password ? room.pwd : TextOf("SYSTEM_TIPS_41"));
    is_update_password_ = false;
    Object().SetActive(true);
}

// From now on an empty field means that everybody may come in.
void RoomSettingUI::OnSelect() {
    room_password->SetPlaceholder(TextOf("SYSTEM_TIPS_41"));
    is_update_password_ = true;
}

// What has come of it is seen in the room's next record.
void RoomSettingUI::UpdateData() {
    rules_->rename({.name = room_name->Value(),
                    .password = room_password->Value(),
                    .level = level_,
                    .changes_password = is_update_password_});
    LockUntilAnswer(btn_update,
                    {answer::MODIFY_GVE_ROOM_INFO, answer::MODIFY_GVE_ROOM_INFO_ERROR,
                     answer::YING_LING_MODIFY_ROOM_INFO, answer::YING_LING_MODIFY_ROOM_INFO_ERROR});
}

}  // namespace game
