#pragma once

#include <cstdint>
#include <string>

#include "app/stores/store.h"
#include "config/constants/game_mode.h"
#include "config/constants/record_chat_game_mode.h"
#include "engine/core/callback.h"

namespace game {

// There is no chat yet.
class ChatDataManager {
  public:
    static ChatDataManager& Instance() { return Store<ChatDataManager>(); }

    // Begins with the third call: the guild, the friends and the levels of the player are known then.
    void TryInit() {}
    void QuitGuildChannel() {}
    // Where those talk who wait in the player's room. Remembered, so that it's left again, and joined when
    // there is a chat.
    void JoinLobbyRoomChannel(RecordChatGameMode mode) { recordChatGameMode = mode; }
    void QuitLobbyRoomChannel(RecordChatGameMode /*mode*/) { recordChatGameMode = RecordChatGameMode::none; }
    // Into a room, which is a RoomInfoVO as JSON (app/rooms/room_call.h).
    void SendCallUp(bool /*is_for_guild*/, const std::string& /*room*/) {}
    // A line that only the player himself reads there.
    void SendRoomLefttimeToChat(const std::string& /*text*/) {}
    void RefreshChannelAllCallUp() {}
    // For all who have fought a battle together.
    void SendSystemMessage(GameMode /*of it*/, const std::string& /*text*/) {}
    // As the player, where all of his guild read it.
    void SendToGuild(const std::string& /*text*/) {}
    void SetBannedByUser(int32_t /*session_id*/, bool /*is_banned*/) {}
    // With somebody who is no friend. Where no chat is open, the last one opens it.
    void SetTempChat(int32_t /*session_id*/, int32_t /*sender*/, bool /*chat_is_open*/,
                     const engine::Callback<void()>& /*open*/) {}

    RecordChatGameMode recordChatGameMode = RecordChatGameMode::none;
};

}  // namespace game
