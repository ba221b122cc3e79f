#include "app/feature.h"
#include "app/rooms/room_states.h"

namespace game {

namespace {

constexpr MessageHandler handlers[] = {On<S2C_MESSAGE_TYPE::GET_ROOM_STATE, &RoomStates::Take>()};
constexpr StoreRow stores[] = {StoreOf<RoomStates>()};
constexpr void (*steps[])() = {[] { RoomStates::Instance().Update(); }};

}  // namespace

namespace features {
extern const Feature room_states{.handlers = handlers, .stores = stores, .steps = steps};
}

}  // namespace game
