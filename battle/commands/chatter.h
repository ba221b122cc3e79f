#pragma once

#include <cstdint>

#include "battle/players/refusal.h"

namespace game::InGameShopManager {

Refusal PetEmoji(int32_t session_id, int32_t emoji_id, int32_t item_id);  // -1: it's no item
Refusal SendQuickChat(int32_t session_id, int32_t msg_id);

}  // namespace game::InGameShopManager
