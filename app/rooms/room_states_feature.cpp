#include "app/feature.h"
#include "app/rooms/room_states.h"
#include "net/messages/rooms.h"

namespace game {

namespace {

constexpr MessageHandler room_state_handlers[] = {
    On<S2C_MESSAGE_TYPE::GET_ROOM_STATE, &RoomStates::OnGetRoomState>()};
constexpr StoreRow room_state_stores[] = {StoreOf<RoomStates, RoomStates::Told>()};
constexpr void (*room_state_steps[])() = {[] { RoomStates::Instance().Update(); }};

}  // namespace

namespace features {
extern const Feature room_states{
    .handlers = room_state_handlers, .stores = room_state_stores, .steps = room_state_steps};
}

}  // namespace game
