#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "config/managers/levels/endless_level_campaign_config_manager.h"

namespace game {

struct S2C_GVELevelInfo;

// What a player needs to open a level of the abyss.
enum class EndlessType : int32_t { NORMAL = 0, USE_KEY = 1, USE_STONE = 2 };

// Data of the levels, for all screens of the abyss.
struct EndlessLevels {
    static constexpr int32_t no_key = -1;

    static const EndlessLevelCampaignConfigManager& Table() {
        return EndlessLevelCampaignConfigManager::Instance();
    }
    // Null for unknown levels.
    static const EndlessLevelInfo* InfoOf(int32_t level) { return Table().GetLevelInfo(level); }
    static std::string NameOf(int32_t level);
    static EndlessType TypeOf(int32_t level);
    // The season of the level's field, a name for FieldColors::Of.
    static std::string_view SeasonOf(int32_t level);
    // The daily rewards of a level, which are paid for bands of waves. Behind a door they depend on the key.
    static std::vector<const StageRewardInfo*> BandsOf(int32_t level, int32_t key);
    // The level's enemies as names of figures, the strongest one last.
    static std::vector<std::string> EnemiesOf(int32_t level);
    // The player's progress in a level; null before his first battle there.
    static const S2C_GVELevelInfo* ProgressIn(int32_t level);
    static int32_t FurthestWave(int32_t level);
};

}  // namespace game
