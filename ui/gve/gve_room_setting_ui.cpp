#include "ui/gve/gve_room_setting_ui.h"

#include "app/stores/server.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/rooms.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GVERoomSettingUI, room_id, room_chapter_name, room_name, room_password, btn_update, btn_close);

namespace {

std::string TextOf(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

}  // namespace

void GVERoomSettingUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&GVERoomSettingUI::Close>(this));
    Listen(btn_update, Bind<&GVERoomSettingUI::UpdateData>(this));
    Listen(S2C_MESSAGE_TYPE::MODIFY_GVE_ROOM_INFO, Bind<&GVERoomSettingUI::Close>(this));
    Listen(S2C_MESSAGE_TYPE::MODIFY_GVE_ROOM_INFO_ERROR, &UIUtils::ShowRefusal);
    const auto select = Bind<&GVERoomSettingUI::OnSelect>(this);
    room_password->focused.Add(select);
    WhenItEnds([field = room_password, select] { field->focused.Remove(select); });
}

void GVERoomSettingUI::Open(const RoomView& room) {
    const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(room.level);
    level_ = room.level;
    room_id->SetValue(engine::Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id));
    room_chapter_name->SetValue(TextOf(FieldOf(info, &LevelInfo::chapters_name)));
    room_name->SetValue(room.room_name.empty() ? TextOf(FieldOf(info, &LevelInfo::name)) : room.room_name);
    room_password->SetValue("");
    room_password->SetPlaceholder(room.has_password ? room.pwd : TextOf("SYSTEM_TIPS_41"));
    is_update_password_ = false;
    Object().SetActive(true);
}

// From now on an empty field means that everybody may come in.
void GVERoomSettingUI::OnSelect() {
    room_password->SetPlaceholder(TextOf("SYSTEM_TIPS_41"));
    is_update_password_ = true;
}

// What has come of it is seen in the room's next record.
void GVERoomSettingUI::UpdateData() {
    Server::Send(C2S_MESSAGE_TYPE::MODIFY_GVE_ROOM_INFO, {.name = room_name->Value(),
                                                          .password = room_password->Value(),
                                                          .level = level_,
                                                          .password_modifyed = is_update_password_});
    LockUntilAnswer(btn_update,
                    {S2C_MESSAGE_TYPE::MODIFY_GVE_ROOM_INFO, S2C_MESSAGE_TYPE::MODIFY_GVE_ROOM_INFO_ERROR});
}

}  // namespace game
