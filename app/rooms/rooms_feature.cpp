#include "app/feature.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/rooms/rooms.h"
#include "config/constants/define.h"
#include "net/messages/friends.h"
#include "net/messages/rooms.h"
#include "net/udp_net_manager.h"

namespace game {

namespace {

// Where a friend is: for that the player goes back to the lobby.
void TakeFriendRoomId(const D2D_StringHolder&) {
    UDPNetManager::Instance().CloseConnect();
    UDPNetManager::Instance().MustBeConnet(DEFINE::CURRENT_SERVER, DEFINE::Port, {});
}
constexpr MessageHandler room_handlers[] = {
    On<S2C_MESSAGE_TYPE::GET_FRIEND_ROOM_ID, TakeFriendRoomId>(),
    On<S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR, &Rooms::Lose>(),
};

constexpr StoreRow room_stores[] = {StoreOf<Rooms, RoomsData>()};
constexpr void (*room_steps[])() = {[] { RoomQuitTimeManager::Instance().Update(); }};

}  // namespace

namespace features {
extern const Feature rooms{.handlers = room_handlers, .stores = room_stores, .steps = room_steps};
}

}  // namespace game
