#pragma once

#include <cstdint>

#include "net/messages/account_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// The account data that is sent at the login, and again after changes.
S2C_LoginFinish AccountOf(const Asked& asked, int32_t id);

}  // namespace game
