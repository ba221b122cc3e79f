#pragma once

#include "config/constants/system_config_id.h"
#include "config/managers/lookup.h"
#include "config/records/system.h"
#include "tools/local_server/server_tables.h"

namespace game {

// A row of the table of settings, or null.
inline const SystemVO* Setting(const ServerTables& tables, SYSTEMCONFIG_ID id) {
    return FirstWhere(tables.Get<SystemConfigVO>().system, &SystemVO::index, static_cast<int32_t>(id));
}

}  // namespace game
