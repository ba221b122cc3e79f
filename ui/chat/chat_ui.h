#pragma once

#include <cstdint>

#include "config/constants/chat_from_ui.h"

namespace game {

// The window of the chat. There is none yet.
struct ChatUI {
    static bool IsOpen() { return false; }
    static void OpenChatUIToPage(ChatFromUI, int32_t /*channel*/, int32_t /*session_id*/) {}
};

}  // namespace game
