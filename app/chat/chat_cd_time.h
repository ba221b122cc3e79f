#pragma once

#include <cstdint>
#include <map>

#include "app/stores/store.h"
#include "config/constants/chat_channel_type.h"

namespace game {

// How long the player has to wait until he may speak again on pages that many read. It goes on while the
// window is closed.
class ChatCDTime {
  public:
    static ChatCDTime& Instance() { return Store<ChatCDTime>(); }

    // The player has spoken on this page.
    void SetCDTime(ChatChannelType page);
    // He has spoken there aloud: rooms of small teams don't wait for that.
    void SetTalkCDTime(ChatChannelType page) {
        if (page != ChatChannelType::Chat_Channel_Ylqy_Common) SetCDTime(page);
    }
    int64_t Left(ChatChannelType page) const;  // ms

  private:
    std::map<ChatChannelType, int64_t> ends_;  // ms, by a clock that never goes back
};

}  // namespace game
