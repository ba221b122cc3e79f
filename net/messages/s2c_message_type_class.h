#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/payload.h"

namespace game {

// Reads what the game server's messages carry. From any thread.
class S2C_MESSAGE_TYPE_CLASS {
  public:
    // Nothing when a message of this type carries nothing, or is unknown.
    static Payload ReadMessageClass(int32_t type, tolvi::ByteBuf& buffer);

    // The shop table assigns ids to its purchases. From now on these types, and no earlier ones, carry an
    // S2C_Lobby_Error, whatever the schema says of them.
    static void SetErrorTypes(std::vector<int32_t> types);
};

}  // namespace game
