#pragma once

#include <cstdint>
#include <string>

#include "app/stores/store.h"
#include "config/constants/game_mode.h"
#include "engine/core/callback.h"

namespace game {

// There is no chat yet.
class ChatDataManager {
  public:
    static ChatDataManager& Instance() { return Store<ChatDataManager>(); }

    // Begins with the third call: the guild, the friends and the levels of the player are known then.
    void TryInit() {}
    void QuitGuildChannel() {}
    void RefreshChannelAllCallUp() {}
    // For all who have fought a battle together.
    void SendSystemMessage(GameMode /*of it*/, const std::string& /*text*/) {}
    // As the player, where all of his guild read it.
    void SendToGuild(const std::string& /*text*/) {}
    void SetBannedByUser(int32_t /*session_id*/, bool /*is_banned*/) {}
    // With somebody who is no friend. Where no chat is open, the last one opens it.
    void SetTempChat(int32_t /*session_id*/, int32_t /*sender*/, bool /*chat_is_open*/,
                     const engine::Callback<void()>& /*open*/) {}
};

}  // namespace game
