#pragma once

#include "app/stores/belongings/pet_collection.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "config/constants/game_mode.h"
#include "net/messages/pvp.h"

namespace game {

// Opens a room for a duel, with what the player has prepared. The room's first record leads him there; the
// server takes him out of any other room.
inline void OpenDuelRoom(GameMode mode) {
    constexpr int32_t ranked = 1, others = 2;  // maps
    const bool is_ranked = mode == GameMode::pvp_1v1_rank || mode == GameMode::pvp_fair;
    Server::Send(C2S_MESSAGE_TYPE::PVP_CREATOR_ROOM,
                 {.skill_id = Store<PetCollection>().pvp_player_skill_id,
                  .ban_card_pool_index = UserDBManager::Instance().ban_card_pool_index,
                  .map_id = is_ranked ? ranked : others,
                  .mode = static_cast<int32_t>(mode)});
}

}  // namespace game
