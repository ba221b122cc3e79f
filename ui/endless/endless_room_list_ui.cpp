#include "ui/endless/endless_room_list_ui.h"

#include <utility>

#include "app/rooms/joining.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/endless.h"
#include "ui/endless/endless_events.h"
#include "ui/endless/endless_levels.h"

namespace game {

// ---- one of them

void EndlessRoomListItem::ListFields(engine::FieldList& list) {
    RoomListItem::ListFields(list);
    list.Add(NAMED_FIELDS(use_key_gob, key_info_button));
}

void EndlessRoomListItem::OnShow() {
    RoomListItem::OnShow();
    Listen(key_info_button, Bind<&EndlessRoomListItem::KeyRoomInfoClick>(this));
}

void EndlessRoomListItem::SetData(const ListedRoom& listed) {
    RoomListItem::SetData(listed);
    key_ = EndlessLevels::TypeOf(listed.room.level) == EndlessType::USE_KEY ? listed.key : std::nullopt;
    use_key_gob.SetActive(key_.has_value());
    key_info_button.SetActive(key_.has_value());
}

void EndlessRoomListItem::KeyRoomInfoClick() const {
    if (key_) EVENT_DEFINE::ENDLESS_KEY_ROOM_INFO.Raise(*key_);
}

// ---- all of them

void EndlessRoomListUI::ListFields(engine::FieldList& list) {
    RoomListUI::ListFields(list);
    list.Add(NAMED_FIELDS(endless_room_list));
}

void EndlessRoomListUI::OnShow() {
    RoomListUI::OnShow();
    for (const Reply<S2C_GetEGveRoomList> reply :
         {S2C_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST, S2C_MESSAGE_TYPE::ENDLESS_GVE_FIND_ROOM})
        Listen(reply, Bind<&EndlessRoomListUI::GetRoomListFinish>(this));
}

void EndlessRoomListUI::InitData(int32_t level, int32_t chapter, bool ishave_endless) {
    Begin(GameMode::endless, level, chapter, ishave_endless);
}
void EndlessRoomListUI::Open(int32_t level, int32_t chapter) {
    Object().SetActive(true);
    InitData(level, chapter, true);
}

void EndlessRoomListUI::GetRoomListFinish(const S2C_GetEGveRoomList& rooms) {
    constexpr int32_t first_key = 1;
    std::vector<ListedRoom> listed;
    for (const S2C_LobbyEGVERoomInfo& room : rooms.room_list) {
        const S2C_EndlessGVERoomKeyInfo* key = room.index_to_key_info.Find(first_key);
        listed.push_back({.room = {.room_id = room.room_id,
                                   .room_name = room.room_name,
                                   .has_password = room.has_password,
                                   .is_60fps = room.is_60fps,
                                   .level = room.level,
                                   .player_count = room.player_count,
                                   .members = room.members,
                                   .is_new_room = room.is_new_room,
                                   .call_time = room.call_time,
                                   .select_speed_up_arr = room.select_speed_up_arr}});
        if (key) listed.back().key = *key;
    }
    Take(rooms.list_type, std::move(listed));
}

void EndlessRoomListUI::QucikJoinGame() const {
    if (IsRefused(GameMode::endless, current_level_, RoomWay::Quick)) return;
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_QUICK_JOIN_ROOM,
                 {.player_skill_id = Store<PetCollection>().endless_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                  .level = current_level_});
}

void EndlessRoomListUI::Ask(const C2S_GetRoomList& wanted) const {
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_GET_ROOM_LIST, wanted);
}
void EndlessRoomListUI::AskForOne(int32_t room) const {
    Server::Send(C2S_MESSAGE_TYPE::ENDLESS_GVE_FIND_ROOM, {.room_id = room});
}
void EndlessRoomListUI::Fill(std::vector<ListedRoom> rooms) {
    FillLater(endless_room_list, [this, rooms = std::move(rooms)] { endless_room_list->SetData(rooms); });
}

}  // namespace game
