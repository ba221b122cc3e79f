#pragma once

#include <cstdint>

#include "app/rooms/room_rules.h"
#include "app/rooms/room_view.h"
#include "net/messages/chat_records.h"

namespace game {

// A room as a line of the chat carries it.
RoomInfoVO CallOf(const RoomRules& rules, const RoomView& room);

// Calls others into the player's room. False while the last call is too fresh, or the player may not call
// yet, which he reads.
bool CallUp(const RoomRules& rules, const RoomView& room, CallChannel channel);
// Until he may call again.
int64_t CallUpRests();  // ms

}  // namespace game
