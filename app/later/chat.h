#pragma once

#include "base/singleton.h"

namespace game {

// There is no chat yet.
class ChatDataManager : public tolvi::Singleton<ChatDataManager> {
  public:
    // Begins with the third call: the guild, the friends and the levels of the player are known then.
    void TryInit() {}
    void QuitGuildChannel() {}
    void RefreshChannelAllCallUp() {}
};

}  // namespace game
