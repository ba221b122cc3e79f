#pragma once

#include <cstdint>
#include <span>

#include "battle/players/refusal.h"

namespace game::InGameShopManager {

Refusal PetEmoji(int32_t session_id, int32_t emoji_id, int32_t item_id);  // -1: it's no item
Refusal SendQuickChat(int32_t session_id, int32_t msg_id);
// What the server tells of a player's connection, and that he has left, in modes for several that have no
// commands for it: his heroes fight on. Refuses all other commands.
Refusal HearWhoIsGone(int32_t session_id, std::span<const int32_t> command);

}  // namespace game::InGameShopManager
