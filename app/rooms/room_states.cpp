#include "app/rooms/room_states.h"

#include "app/rooms/room_events.h"
#include "app/stores/server.h"

namespace game {

void RoomStates::Ignore(int32_t room) {
    const auto watched = watched_.find(room);
    if (watched != watched_.end() && --watched->second == 0) watched_.erase(watched);
}

const S2C_RoomStateInfo* RoomStates::Find(int32_t room) const {
    const auto found = states.find(room);
    return found == states.end() ? nullptr : &found->second;
}

void RoomStates::Take(const S2C_GetRoomState& told) {
    for (const S2C_RoomStateInfo& state : told.infos) states[state.room_id] = state;
    EVENT_DEFINE::REFRESH_ROOM_STATE.Raise();
}

void RoomStates::Update() {
    constexpr int64_t pause = 1000;  // ms
    if (watched_.empty() || Server::Now() - asked_at_ < pause) return;
    asked_at_ = Server::Now();
    C2S_GetRoomState wanted;
    for (const auto& [room, count] : watched_) wanted.room_id_list.push_back(room);
    Server::Send(C2S_MESSAGE_TYPE::GET_ROOM_STATE, wanted);
}

}  // namespace game
