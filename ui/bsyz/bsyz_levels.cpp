#include "ui/bsyz/bsyz_levels.h"

#include <algorithm>
#include <array>

#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"

namespace game {

namespace {

const BSYZLevelInfo* FindLevel(int32_t level) {
    return BSYZLevelCampaignConfigManager::Instance().GetLevelInfo(level);
}

}  // namespace

const BSYZLevels::Look& BSYZLevels::LookOf(int32_t level) {
    static const std::array<Look, 3> looks = {{
        {"enemy/warlord", "enemy/orc", "backdrop/victory", "meadow", 1, 1},
        {"enemy/yeti", "enemy/wolf_rider", "backdrop/gve", "snow", 3, 1},
        {"enemy/troll", "enemy/ghost", "backdrop/raid", "ember", 3, 4},
    }};
    return looks[static_cast<size_t>(std::clamp(level, 1, static_cast<int32_t>(looks.size()))) - 1];
}

RoomLevel BSYZLevels::RoomOf(int32_t id) {
    const BSYZLevelInfo* level = FindLevel(id);
    if (!level) return {};
    return {.seats = level->room_player_num,
            .name = level->name,
            .chapter = "HALL_BSYZ",
            .landscape = std::string(LookOf(id).landscape)};
}

std::string BSYZLevels::NameOf(int32_t level) {
    return TextOf(FieldOf(FindLevel(level), &BSYZLevelInfo::name));
}

std::string BSYZLevels::DescriptionOf(int32_t level) {
    return TextOf(engine::Concat("BSYZ_LEVEL_", level, "_DESC"));
}

std::vector<ItemAnyInfo> BSYZLevels::RewardsOf(int32_t level) {
    const StageRewardInfo* reward =
        LevelCampaignConfigManager::Instance().GetStageRewardInfo(engine::Concat("bsyz_", level));
    return reward ? RewardLists::GetAnyInfoList(reward->resource_rewards, reward->item_rewards)
                  : std::vector<ItemAnyInfo>();
}

}  // namespace game
