#include "ui/rooms/room_screen.h"

#include "engine/templates/fields.h"

namespace game {

FIELDS(RoomScreen, roomUI);

void RoomScreen::Open(const RoomRules& rules) {
    Object().SetActive(true);
    roomUI->Open(rules);
}

void RoomScreen::UpdatePlayerUI(const RoomView& room, bool delay) {
    roomUI->UpdatePlayerUI(room, delay);
    Refresh(room);
}

}  // namespace game
