#pragma once

#include "config/managers/lobby/system_config_manager.h"

namespace game {

// A row of the table of settings, or null.
inline const SystemVO* Setting(SYSTEMCONFIG_ID id) {
    return SystemConfigManager::Instance().GetSystemVOByIndex(id);
}
inline int32_t SettingOr(SYSTEMCONFIG_ID id, int32_t otherwise) {
    return FieldOr(Setting(id), &SystemVO::intvalue, otherwise);
}
// The list of numbers of a setting; empty without one.
inline const std::vector<int32_t>& SettingList(SYSTEMCONFIG_ID id) {
    return FieldOf(Setting(id), &SystemVO::param);
}
inline int32_t SettingItem(SYSTEMCONFIG_ID id, size_t at, int32_t otherwise) {
    const std::vector<int32_t>& list = SettingList(id);
    return at < list.size() ? list[at] : otherwise;
}

}  // namespace game
