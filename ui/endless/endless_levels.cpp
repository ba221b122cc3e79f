#include "ui/endless/endless_levels.h"

#include <array>

#include "app/stores/lookups.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

std::string EndlessLevels::NameOf(int32_t level) {
    return TextOf(FieldOf(InfoOf(level), &EndlessLevelInfo::name));
}

EndlessType EndlessLevels::TypeOf(int32_t level) {
    return static_cast<EndlessType>(FieldOf(InfoOf(level), &EndlessLevelInfo::endless_type));
}

// The same seasons as in the battles of these levels.
std::string_view EndlessLevels::SeasonOf(int32_t level) {
    static constexpr std::array<std::string_view, 4> seasons = {"abyss", "snow", "ember", "autumn"};
    return seasons[static_cast<size_t>(std::max(level - 1, 0)) % seasons.size()];
}

std::vector<const StageRewardInfo*> EndlessLevels::BandsOf(int32_t level, int32_t key) {
    const EndlessKeyInfo* used = Table().TryGetEndlessKeyVO(key);
    const StageReward* stage = Table().GetStageRewardList(level);
    std::vector<const StageRewardInfo*> bands;
    for (const std::string& id : used ? used->wave_show_id : FieldOf(stage, &StageReward::wave_show_id)) {
        if (const StageRewardInfo* band = Table().GetStageRewardInfo(id)) bands.push_back(band);
    }
    return bands;
}

std::vector<std::string> EndlessLevels::EnemiesOf(int32_t level) {
    std::vector<std::string> enemies;
    for (const int32_t id : FieldOf(InfoOf(level), &EndlessLevelInfo::battle_enemy_id)) {
        if (const BattleEnemyInfoVO* enemy = EnemyConfigManager::Instance().GetEnemyInfoVO(id))
            enemies.push_back(enemy->prefab);
    }
    return enemies;
}

const S2C_GVELevelInfo* EndlessLevels::ProgressIn(int32_t level) {
    return FindWith(Store<CampaignProgress>().endlessInfo.level_infos, &S2C_GVELevelInfo::level, level);
}

int32_t EndlessLevels::FurthestWave(int32_t level) {
    return FieldOf(ProgressIn(level), &S2C_GVELevelInfo::max_stage);
}

}  // namespace game
