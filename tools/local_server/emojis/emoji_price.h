#pragma once

#include "net/messages/battle_records.h"
#include "tools/local_server/heroes/price.h"
#include "tools/local_server/server_tables.h"

namespace game {

// What a player pays for a command of his battle: some emojis are things, and whoever sends one has one less.
// All else is free.
Price PriceOf(const ServerTables& tables, const D2D_CommondVO& command);

}  // namespace game
