#include "ui/gve/room_list_ui.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/rooms/joining.h"
#include "app/rooms/rooms.h"
#include "app/stores/server.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "net/messages/mgve.h"
#include "net/messages/rooms.h"
#include "ui/base/player_name.h"
#include "ui/base/stands_for.h"
#include "ui/base/tab_pages.h"
#include "ui/rooms/room_doors.h"
#include "ui/rooms/room_password_ui.h"

namespace game {

using engine::Concat;

FIELDS(RoomListSeat, player_empty, player_item, readyimg);
FIELDS(RoomListItem, seats, room_name, room_id_text, count_text, lock_gob, assistbg, interval_gob, speed_gob,
       join_button);
FIELDS(RoomListUI, call_button, friend_button, guild_button, room_id_input, find_button, room_list,
       no_room_gob);

// ---- one of them

void RoomListSeat::SetData(const S2C_LobbyRoomMember* member) {
    player_empty.SetActive(!member);
    player_item.SetActive(member != nullptr);
    readyimg.SetActive(member && member->is_ready && !member->is_leader);
    if (member) player_item->SetData(CardOf(*member));
}

void RoomListItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(join_button, Bind<&RoomListItem::JoinRoom>(this));
}

void RoomListItem::SetData(const ListedRoom& listed) {
    listed_ = listed;
    StandsFor::On(this)->Set(listed.room.room_id);
    const S2C_LobbyRoomInfo& room = listed.room;
    const RoomRules* rules = Rooms::RulesOf(listed.mode);
    const RoomLevel level = rules ? rules->level(room.level) : RoomLevel();
    std::vector<const S2C_LobbyRoomMember*> members;
    for (const S2C_LobbyRoomMember& member : room.members) members.push_back(&member);
    std::stable_partition(members.begin(), members.end(),
                          [](const S2C_LobbyRoomMember* member) { return member->is_leader; });
    for (size_t seat = 0; seat < seats.size(); ++seat) {
        seats[seat].SetActive(seat < std::max(static_cast<size_t>(level.seats), members.size()));
        seats[seat]->SetData(seat < members.size() ? members[seat] : nullptr);
    }
    if (listed.is_elsewhere) {
        room_name->SetValue(TextOf(level.name));
    } else {
        ShowPlayerName(room_name,
                       room.room_name.empty() && !members.empty() ? members[0]->name : room.room_name);
    }
    room_id_text->SetValue(level.hall_type == GVELevelType::SINGLE_PROLOGUE
                               ? ""
                               : Concat(TextOf("ROOM_NUMBER"), ' ', room.room_id));
    count_text->SetValue(Concat(room.player_count, '/', level.seats));
    // What is closed to the player anyway needs no lock.
    lock_gob.SetActive(room.has_password && WhyNot(listed.mode, room.level) != "SYSTEM_TIPS_509");
    assistbg.SetActive(room.is_new_room);
    const std::vector<int32_t>& chosen = room.select_speed_up_arr;
    interval_gob.SetActive(!chosen.empty() && chosen[0] == 1);
    speed_gob.SetActive(chosen.size() > 1 && chosen[1] == 1);
}

void RoomListItem::JoinRoom() {
    AskToJoin({.mode = listed_.mode,
               .room_id = listed_.room.room_id,
               .level = listed_.room.level,
               .has_password = listed_.room.has_password,
               .is_new_room = listed_.room.is_new_room});
}

// ---- all of them

void RoomListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(S2C_MESSAGE_TYPE::GET_ROOM_LIST, Bind<&RoomListUI::GetRoomListFinish>(this));
    Listen(S2C_MESSAGE_TYPE::MGVE_GET_ROOM_LIST,
           [this](const S2C_GetRoomList& rooms) { GetRoomListFinish({.room_list = rooms.room_list}); });
    Listen(find_button, Bind<&RoomListUI::FindRoom>(this));
    room_id_input->Object().GetOrAdd<engine::EnterPresses>().button = find_button;
    room_id_input->SetValueSilently("");
    const auto tabs = TabPages::On(this);
    tabs->chosen = [this](int type) { SetSelectType(static_cast<ROOMLIST_SELECTTYPE>(type)); };
    tabs->SetTabs({{},  // rooms of all kinds
                   {.button = call_button},
                   {.button = guild_button},
                   {.button = friend_button}});
    tabs->Select(static_cast<int>(roomlist_type_));
}

void RoomListUI::OnHide() {
    CancelCalls();
    BasicUIScreen::OnHide();
}

void RoomListUI::InitData(int32_t level, int32_t chapter, bool ishave_endless) {
    Begin(GameMode::gve, level, chapter, ishave_endless);
}
void RoomListUI::MGveInitData(int32_t level) {
    Begin(GameMode::mgve, level, 0, false);
}
void RoomListUI::Begin(GameMode mode, int32_t level, int32_t chapter, bool have_endless) {
    game_mode_ = mode;
    current_level_ = level;
    current_chapter_ = chapter;
    have_endless_ = have_endless;
    Show({});
    no_room_gob.SetActive(false);  // only the answer tells that there are none
    GetRoomList();
}

void RoomListUI::SetSelectType(ROOMLIST_SELECTTYPE type) {
    roomlist_type_ = type;
    if (Visible()) GetRoomList();  // else it asks when it's shown
}

// Asks again every few seconds, as rooms come and go.
void RoomListUI::GetRoomList() {
    constexpr int32_t most = 50;
    constexpr float pause = 3;  // seconds
    CancelCalls();
    if (Visible()) CallLater(pause, Bind<&RoomListUI::GetRoomList>(this));
    if (current_level_ <= 0) return;
    // While nobody sees it, it's only asked whether a room is open at all.
    const ROOMLIST_SELECTTYPE wanted = Visible() ? roomlist_type_ : ROOMLIST_SELECTTYPE::NONE;
    asks_for_some_ = wanted != ROOMLIST_SELECTTYPE::NONE;
    Ask({.count = most,
         .level = current_level_,
         .chapter = current_chapter_,
         .include_endless = have_endless_,
         .list_type = static_cast<int32_t>(wanted)});
}

void RoomListUI::Ask(const C2S_GetRoomList& wanted) const {
    if (game_mode_ == GameMode::gve) return Server::Send(C2S_MESSAGE_TYPE::GET_ROOM_LIST, wanted);
    C2S_GetRoomList of_all_bosses = wanted;
    of_all_bosses.level = 1;
    Server::Send(C2S_MESSAGE_TYPE::MGVE_GET_ROOM_LIST, of_all_bosses);
}
void RoomListUI::AskForOne(int32_t room) const {
    Server::Send(game_mode_ == GameMode::gve ? C2S_MESSAGE_TYPE::FIND_ROOM : C2S_MESSAGE_TYPE::MGVE_FIND_ROOM,
                 {.room_id = room});
}

// Drops an answer that belongs to another kind of rooms than the player has chosen meanwhile.
void RoomListUI::Take(int32_t list_type, std::vector<ListedRoom> rooms) {
    if (list_type == 0 || list_type == static_cast<int32_t>(roomlist_type_)) Show(std::move(rooms));
}
void RoomListUI::GetRoomListFinish(const S2C_GetGveRoomList& rooms) {
    std::vector<ListedRoom> listed;
    for (const S2C_LobbyRoomInfo& room : rooms.room_list) listed.push_back({room});
    Take(rooms.list_type, std::move(listed));
}

// The answer is a list with only that room. It stays for a while before the whole list is asked for again.
void RoomListUI::FindRoom() {
    constexpr float pause = 15;  // seconds
    const std::optional<int32_t> room = RoomNumberIn(*room_id_input);
    if (!room) return;
    asks_for_some_ = true;
    AskForOne(*room);
    CancelCalls();
    CallLater(pause, Bind<&RoomListUI::GetRoomList>(this));
}

void RoomListUI::Show(std::vector<ListedRoom> rooms) {
    no_room_gob.SetActive(rooms.empty());
    for (ListedRoom& listed : rooms) {
        listed.mode = game_mode_;
        listed.is_elsewhere = listed.room.level != current_level_;
    }
    // The server sorts the rooms of this mode.
    if (game_mode_ != GameMode::mgve) {
        std::ranges::stable_sort(rooms, std::ranges::greater(), [](const ListedRoom& listed) {
            return std::pair(listed.room.player_count, listed.room.call_time);
        });
    }
    Fill(std::move(rooms));
}

void RoomListUI::Fill(std::vector<ListedRoom> rooms) {
    FillLater(room_list, [this, rooms = std::move(rooms)] { room_list->SetData(rooms); });
}

}  // namespace game
