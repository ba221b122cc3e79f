#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "net/messages/message_ids.h"
#include "net/messages/rooms_records.h"

// What most modes ask of their rooms, each by messages of its own: columns of RoomRules.
//
//     .join = JoinBy<ask::JOIN_ROOM, &PetCollection::gve_player_skill_id>,
//     .quit = AskOfRoom<ask::QUIT_ROOM>,
//     .kick = AskOfMember<ask::KICK_PLAYER>,
namespace game {

// With the skill and the bans that he has chosen for the mode.
template <auto request, auto skill>
void JoinBy(int32_t room, const std::string& password) {
    Server::Send(request, {.room_id = room,
                           .pass_word = password,
                           .player_skill_id = Store<PetCollection>().*skill,
                           .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index});
}
template <auto request>
void AskOfRoom(int32_t room) {
    Server::Send(request, {.room_id = room});
}
template <auto request>
void AskOfMember(int32_t player) {
    Server::Send(request, {.player_id = player});
}
template <auto request>
void SpeedUpBy(int32_t room, bool short_interval, bool fast_enemies) {
    Server::Send(request, {.room_id = room, .speed_up_arr = {short_interval, fast_enemies}});
}
template <auto request>
void InviteBy(int32_t room, int32_t player) {
    Server::Send(request, {.room_id = room, .friend_session_id = player});
}
template <auto request>
void SetReadyBy(bool is_ready) {
    Server::Send(request, {.is_ready = is_ready});
}
template <auto request>
void ChangeSitesBy(int32_t from, int32_t to) {
    Server::Send(request, {.from_site = from, .to_site = to});
}
template <auto request>
void ModifyBy(const C2S_ModifyGVERoomInfo& wanted) {
    Server::Send(request, wanted);
}

// Of those that wait.
template <class Room>
int32_t FirstOpenOf(const std::vector<Room>& rooms) {
    const auto open = std::ranges::find(rooms, false, &Room::has_password);
    return open == rooms.end() ? 0 : open->room_id;
}
template <class List>
int32_t FirstOpenIn(const Payload& list) {
    if constexpr (requires(List told) { told.room_list; }) {
        return FirstOpenOf(list.Get<List>().room_list);
    } else {
        return FirstOpenOf(list.Get<List>().room_infos);
    }
}

}  // namespace game
