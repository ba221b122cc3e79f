#pragma once

#include "app/trials/hear.h"
#include "net/messages/account.h"

namespace game {

// The server has answered all that it ever will.
inline void LetServerAnswer() {
    for (int ping = 0; ping < 2; ++ping) Hear(S2C_MESSAGE_TYPE::PONG);
}

}  // namespace game
