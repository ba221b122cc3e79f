#include "app/rooms/room_states.h"

#include <utility>

#include "app/rooms/room_events.h"
#include "net/messages/rooms.h"

namespace game {

void RoomStates::OnGetRoomState(const S2C_GetRoomState& told) {
    Keep(told.infos, &S2C_RoomStateInfo::room_id);
    EVENT_DEFINE::REFRESH_ROOM_STATE.Raise();
}

bool RoomStates::IsFinal(const S2C_RoomStateInfo& state) const {
    constexpr int32_t closed = 1;
    return state.state == closed;
}

void RoomStates::Ask(std::vector<int32_t> rooms) const {
    Server::Send(C2S_MESSAGE_TYPE::GET_ROOM_STATE, {.room_id_list = std::move(rooms)});
}

}  // namespace game
