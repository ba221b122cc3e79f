#include "app/feature.h"
#include "app/rooms/room_quit_time_manager.h"
#include "app/rooms/rooms.h"

namespace game {

namespace {

constexpr StoreRow stores[] = {StoreOf<Rooms, RoomsData>()};
constexpr void (*steps[])() = {[] { RoomQuitTimeManager::Instance().Update(); }};

}  // namespace

namespace features {
extern const Feature rooms{.stores = stores, .steps = steps};
}

}  // namespace game
