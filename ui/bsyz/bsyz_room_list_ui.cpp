#include "ui/bsyz/bsyz_room_list_ui.h"

#include <algorithm>

#include "app/stores/server.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "net/messages/win_or_die.h"
#include "ui/rooms/room_doors.h"

namespace game {

FIELDS(BSYZRoomListUI, room_search_field, search_button, btn_refresh, roomListAdapter, no_has_gob);

namespace {

// Converts a room for the list that all modes share.
ListedRoom Listed(const S2C_LobbyWinOrDieRoomInfo& room) {
    return {.room = {.room_id = room.room_id,
                     .room_name = room.room_name,
                     .has_password = room.has_password,
                     .level = room.level,
                     .player_count = room.player_count,
                     .members = room.members},
            .mode = GameMode::bsyz};
}

}  // namespace

void BSYZRoomListUI::OnCreate() {
    BasicUIScreen::OnCreate();
    room_info_list_.ask = Bind<&BSYZRoomListUI::GetRoomList>(this);
    roomListAdapter->drawn = Bind<&PagedItems<ListedRoom>::OnDrawn>(&room_info_list_);
    // Heard also while the screen is hidden, as an answer may still be on its way.
    ListenForLife(S2C_MESSAGE_TYPE::BSYZ_ROOM_LIST, Bind<&BSYZRoomListUI::GetRoomListFinish>(this));
}

void BSYZRoomListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(search_button, Bind<&BSYZRoomListUI::SearchRoom>(this));
    room_search_field->Object().GetOrAdd<engine::EnterPresses>().button = search_button;
    Listen(btn_refresh, Bind<&BSYZRoomListUI::OnClickRefreshRoomList>(this));
    Listen(S2C_MESSAGE_TYPE::BSYZ_FIND_ROOM, Bind<&BSYZRoomListUI::GetedFindRoom>(this));
    room_search_field->SetValueSilently("");
}

void BSYZRoomListUI::Open(int32_t level) {
    battle_level_ = level;
    Object().SetActive(true);
    SetGridAdapter({}, Then::ToStart);
    room_info_list_.Start();
}

// The list counts pages from 1, the server from 0.
void BSYZRoomListUI::GetRoomList(int64_t page) {
    Server::Send(C2S_MESSAGE_TYPE::BSYZ_ROOM_LIST,
                 {.level = battle_level_, .page = static_cast<int32_t>(page) - 1});
}

void BSYZRoomListUI::GetRoomListFinish(const S2C_LobbyWinOrDiePageRoomInfos& page) {
    std::vector<ListedRoom> rooms;
    for (const S2C_LobbyWinOrDieRoomInfo& room : page.room_infos) {
        if (room.level == battle_level_) rooms.push_back(Listed(room));
    }
    if (room_info_list_.Take(std::move(rooms), page.ended ? 0 : room_info_list_.Page() + 1))
        SetGridAdapter(room_info_list_.Items(), Then::Stay);
    const auto is_open = [](const ListedRoom& room) { return !room.room.has_password; };
    if (listed) listed(std::ranges::any_of(room_info_list_.Items(), is_open));
}

void BSYZRoomListUI::SearchRoom() {
    if (const auto room = RoomNumberIn(*room_search_field))
        Server::Send(C2S_MESSAGE_TYPE::BSYZ_FIND_ROOM, {.room_id = *room});
}

// The room that was found stands alone in the list until that is asked for again.
void BSYZRoomListUI::GetedFindRoom(const S2C_LobbyWinOrDieRoomInfos& found) {
    std::vector<ListedRoom> rooms;
    for (const S2C_LobbyWinOrDieRoomInfo& room : found.room_infos) rooms.push_back(Listed(room));
    SetGridAdapter(rooms, Then::ToStart);
}

void BSYZRoomListUI::SetGridAdapter(const std::vector<ListedRoom>& rooms, Then then) {
    no_has_gob.SetActive(rooms.empty());
    FillLater(
        roomListAdapter, [this, rooms] { roomListAdapter->SetData(rooms); }, then);
}

}  // namespace game
