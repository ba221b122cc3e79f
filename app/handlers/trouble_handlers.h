#pragma once

#include <span>

#include "app/handlers/message_handler.h"

namespace game {

// What the server says when something is wrong: errors, kicks, bans and riddles for machines.
std::span<const MessageHandler> TroubleHandlers();

}  // namespace game
