#pragma once

#include <cstdint>

#include "net/messages/account.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What the login tells of an account, and the server again when it has changed.
S2C_LoginFinish AccountOf(const Asked& asked, int32_t id);

}  // namespace game
