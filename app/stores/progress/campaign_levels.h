/*
 * Finds the highest level in the GVE_LEVELNUM setting that passes the caller's test, after leaving
 * out those of the hall and the weekly challenge as LevelKinds asks.
 */
#pragma once

#include <algorithm>
#include <cstdint>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/settings.h"
#include "config/managers/levels/gve_level_type.h"
#include "config/managers/levels/level_campaign_config_managers.h"

namespace game {

// The highest of the campaign's levels that fits; 0 without one.
template <class Fits>
int32_t MaxGveLevel(LevelKinds kinds, const Fits& fits) {
    int32_t highest = 0;
    for (const int32_t level : SettingList(SYSTEMCONFIG_ID::GVE_LEVELNUM)) {
        const LevelInfo* info = LevelCampaignConfigManager::Instance().GetLevelInfo(level);
        const bool is_left_out =
            (kinds != LevelKinds::All && Is(info, GVELevelType::HALL)) ||
            (kinds == LevelKinds::WithoutHallAndWeek && Is(info, GVELevelType::WEEKCHALLENGE));
        // Levels left out by kind never reach fits. Taking the maximum means that the setting's
        // list needs no particular order.
        if (!is_left_out && fits(level)) highest = std::max(highest, level);
    }
    return highest;
}

}  // namespace game
