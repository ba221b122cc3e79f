#pragma once

#include <cstdint>

#include "config/constants/chat_channel_type.h"
#include "config/constants/chat_from_ui.h"

namespace game {

// The window of the chat. Until it's there, the player types his line into a small dialog.
struct ChatUI {
    static bool IsOpen() { return false; }
    // With somebody's chat, where a session id is given; else -1.
    static void OpenChatUIToPage(ChatFromUI from, ChatChannelType page, int32_t session_id);
};

}  // namespace game
