#pragma once

#include <map>
#include <string>

#include "app/chat/chat_sender.h"

namespace game {

// What the player has begun to write and not sent, by its readers. A battle, a lost connection or a slip of
// his hand may close the window meanwhile.
struct ChatDrafts {
    std::map<ChatAddress, std::string> texts;
};

}  // namespace game
