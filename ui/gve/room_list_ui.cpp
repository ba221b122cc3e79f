#include "ui/gve/room_list_ui.h"

#include <algorithm>
#include <utility>

#include "app/rooms/joining.h"
#include "app/stores/server.h"
#include "base/string_data.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/base/player_name.h"
#include "ui/base/text_dialog.h"
#include "ui/canvases/hall_screens.h"

namespace game {

using engine::Concat;

FIELDS(RoomListItem, leader_icon, leader_name, room_id_text, count_text, lock_gob, join_button);
FIELDS(RoomListUI, room_list, no_room_gob);

namespace {

std::string TextOf(std::string_view key) {
    return tolvi::StringData::Instance().GetString(key);
}

}  // namespace

void RoomListItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(join_button, Bind<&RoomListItem::JoinRoom>(this));
}

void RoomListItem::SetData(const S2C_LobbyRoomInfo& room) {
    room_ = room;
    const auto leader = std::ranges::find(room.members, true, &S2C_LobbyRoomMember::is_leader);
    const bool has_leader = leader != room.members.end();
    const LevelInfo* level = LevelCampaignConfigManager::Instance().GetLevelInfo(room.level);
    leader_icon.SetActive(has_leader);
    if (has_leader) leader_icon->SetData(CardOf(*leader));
    ShowPlayerName(leader_name, has_leader ? leader->name : std::string());
    room_id_text->SetValue(Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id));
    count_text->SetValue(Concat(room.player_count, '/', FieldOf(level, &LevelInfo::room_player_num)));
    lock_gob.SetActive(room.has_password);
}

void RoomListItem::JoinRoom() {
    if (IsRefused(GameMode::gve, room_.level)) return;
    if (!room_.has_password) return Join(GameMode::gve, room_.room_id);
    HallScreens::Open<TextDialog>([room = room_.room_id](TextDialog& dialog) {
        dialog.Open({.title = TextOf("ROOM_PASSWORD"), .keeps_spaces = true},
                    [room](const std::string& password) { Join(GameMode::gve, room, password); });
    });
}

void RoomListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::GET_ROOM_LIST, Bind<&RoomListUI::TakeRooms>(this));
    AskForRooms();
}

void RoomListUI::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

void RoomListUI::InitData(int32_t level, int32_t chapter, bool ishave_endless) {
    level_ = level;
    chapter_ = chapter;
    have_endless_ = ishave_endless;
    Show({});
    AskForRooms();
}

// Rooms come and go.
void RoomListUI::AskForRooms() {
    constexpr int32_t most = 50;
    constexpr float pause = 3;  // seconds
    CancelCalls();
    if (Visible()) CallLater(pause, Bind<&RoomListUI::AskForRooms>(this));
    if (level_ <= 0) return;
    Server::Send(C2S_MESSAGE_TYPE::GET_ROOM_LIST,
                 {.count = most, .level = level_, .chapter = chapter_, .include_endless = have_endless_});
}

void RoomListUI::TakeRooms(const S2C_GetGveRoomList& rooms) {
    Show(rooms.room_list);
}

void RoomListUI::Show(std::vector<S2C_LobbyRoomInfo> rooms) {
    no_room_gob.SetActive(rooms.empty());
    std::ranges::stable_sort(rooms, [](const S2C_LobbyRoomInfo& a, const S2C_LobbyRoomInfo& b) {
        return std::pair(a.player_count, a.call_time) > std::pair(b.player_count, b.call_time);
    });
    FillLater(
        room_list, [this, rooms] { room_list->SetData(rooms); }, Then::Stay);
}

}  // namespace game
