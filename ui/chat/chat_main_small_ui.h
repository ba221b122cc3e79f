#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The latest lines of a channel of the chat. There is no chat yet, so that the place of it stays hidden.
class ChatMainSmallUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr int32_t all_call_up = 10;  // a channel

    void SetChatPage(int32_t /*channel*/, bool /*refresh_all*/) {}
};

}  // namespace game
