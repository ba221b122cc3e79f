#include "ui/gve/gve_room_setting_ui.h"

#include <algorithm>
#include <utility>

#include "app/rooms/rooms.h"
#include "app/stores/server.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GVERoomSettingUI, room_id, room_chapter_name, room_name, room_password,
       Hidden(In(level_gob, dropdown)), btn_update, btn_close);

namespace {

std::string TextOf(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

struct Words {
    void (*change)(const C2S_ModifyGVERoomInfo& wanted);
    Reply<> changed;
    Reply<S2C_Lobby_Error> refused;
};
template <auto request>
void Change(const C2S_ModifyGVERoomInfo& wanted) {
    Server::Send(request, wanted);
}
void ChangeYlqy(const C2S_ModifyGVERoomInfo& wanted) {
    Server::Send(C2S_MESSAGE_TYPE::YING_LING_MODIFY_ROOM_INFO,
                 {.name = wanted.name,
                  .password = wanted.password,
                  .difficulty = wanted.level,
                  .password_modifyed = wanted.password_modifyed});
}

const Words& WordsOfRoom() {
    namespace ask = C2S_MESSAGE_TYPE;
    namespace answer = S2C_MESSAGE_TYPE;
    static constexpr Words gve = {Change<ask::MODIFY_GVE_ROOM_INFO>, answer::MODIFY_GVE_ROOM_INFO,
                                  answer::MODIFY_GVE_ROOM_INFO_ERROR};
    static constexpr Words mgve = {Change<ask::MODIFY_MGVE_ROOM_INFO>, answer::MODIFY_MGVE_ROOM_INFO,
                                   answer::MODIFY_MGVE_ROOM_INFO_ERROR};
    static constexpr Words endless = {Change<ask::ENDLESS_GVE_MODIFY_ROOM_INFO>,
                                      answer::ENDLESS_GVE_MODIFY_ROOM_INFO,
                                      answer::ENDLESS_GVE_MODIFY_ROOM_INFO_ERROR};
    static constexpr Words ylqy = {ChangeYlqy, answer::YING_LING_MODIFY_ROOM_INFO,
                                   answer::YING_LING_MODIFY_ROOM_INFO_ERROR};
    static constexpr Words bsyz = {Change<ask::BSYZ_MODIFY_ROOM_INFO>, answer::BSYZ_MODIFY_ROOM_INFO,
                                   answer::BSYZ_MODIFY_ROOM_INFO_ERROR};
    const RoomRules* rules = Rooms::Current();
    switch (rules ? rules->mode : GameMode::gve) {
        case GameMode::mgve:
            return mgve;
        case GameMode::ylqy:
            return ylqy;
        case GameMode::endless:
            return endless;
        case GameMode::bsyz:
            return bsyz;
        default:
            return gve;
    }
}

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
    Listen(WordsOfRoom().changed, Bind<&GVERoomSettingUI::Close>(this));
    Listen(WordsOfRoom().refused, &UIUtils::ShowRefusal);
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
    levels_.clear();
    std::vector<std::string> names;
    if (rules && rules->mode == GameMode::mgve) {
        for (const MGveLevelInfo* boss :
             AllRows(MGveLevelCampaignConfigManager::Instance().GetLevelInfos())) {
            levels_.push_back(boss->level);
            names.push_back(TextOf(boss->name));
        }
    }
    level_gob.SetActive(levels_.size() > 1);
    dropdown->SetOptions(std::move(names));
    dropdown->SetValueSilently(static_cast<int>(std::ranges::find(levels_, level_) - levels_.begin()));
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

// A room that nobody has named is called like its boss.
void GVERoomSettingUI::UpdateChooseLevel(int option) {
    const int32_t before = std::exchange(level_, ItemAt(levels_, option));
    if (room_name->Value() == NameOf(before)) room_name->SetValue(NameOf(level_));
    EVENT_DEFINE::GVE_ROOM_UPDATE_LEVEL.Raise(level_);
}

// What has come of it is seen in the room's next record.
void GVERoomSettingUI::UpdateData() {
    const Words& words = WordsOfRoom();
    words.change({.name = room_name->Value(),
                  .password = room_password->Value(),
                  .level = level_,
                  .password_modifyed = is_update_password_});
    LockUntilAnswer(btn_update, {words.changed, words.refused});
}

}  // namespace game
