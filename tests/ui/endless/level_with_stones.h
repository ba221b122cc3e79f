#pragma once

#include <gtest/gtest.h>

#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "config/records/endless.h"
#include "tests/battle/sample_tables.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {

// Adds level 4, whose rooms scripts show. The content has no such level, but other servers may.
inline void AddLevelWithStones() {
    auto table =
        TableOf<EndlessLevelCampaignConfigVO>(SampleContent().Resource("endless_level_campaign.bytes"));
    EndlessLevelInfo level = table.level_info[0];
    level.level = 4;
    level.endless_type = 2;
    ConditionLimit& limit = (level.limit = {}).Add();
    limit.type = 15;
    limit.value = "3";
    table.level_info.Add() = level;
    ASSERT_TRUE(ReplaceTable<EndlessLevelCampaignConfigManager>(table));
}

}  // namespace game
