#include "ui/profile/achievements.h"

#include <algorithm>
#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"

namespace game {

const TrophyConfigVO* AchieveListItemModel::Trophy() const {
    return PlayerConfigManager::Instance().GetTrophyByIdAndLevel(honor_id, std::max(level, 1));
}

std::string AchieveListItemModel::Name() const {
    return TextOf(FieldOf(Trophy(), &TrophyConfigVO::name));
}

bool AchieveListItemModel::CanTake(int32_t tier) const {
    const std::vector<int32_t>& targets = FieldOf(Trophy(), &TrophyConfigVO::trophy_value);
    return s_id == Store<UserCurrentDBVO>().session_id && std::cmp_less_equal(tier, targets.size()) &&
           count >= targets[static_cast<size_t>(tier) - 1] &&
           std::ranges::find(getreward, tier) == getreward.end();
}

std::vector<AchieveListItemModel> AchievementsOf(const S2C_HonorInfos& honours, int32_t player,
                                                 AchieveType type) {
    std::vector<AchieveListItemModel> models;
    for (const TrophyConfigVO& trophy : PlayerConfigManager::Instance().GetTrophy()) {
        if (type != AchieveType::All && trophy.trophy_type != static_cast<int32_t>(type)) continue;
        if (std::ranges::count(models, trophy.id, &AchieveListItemModel::honor_id) > 0) continue;
        AchieveListItemModel& model =
            models.emplace_back(AchieveListItemModel{.honor_id = trophy.id, .s_id = player});
        const auto info = std::ranges::find(honours.honors, trophy.id, &S2C_HonorInfo::honor_id);
        if (info == honours.honors.end()) continue;
        model.count = info->count;
        model.getreward = info->receive_record;
        model.level = info->level;
        const std::vector<int32_t>& targets = trophy.trophy_value;
        model.isGet = model.level > 0 && !targets.empty() && model.count >= targets.front();
        if (model.isGet) model.get_honor_time = info->get_honor_time;
        for (int32_t tier = 1; std::cmp_less_equal(tier, targets.size()); ++tier)
            model.isredpoint |= model.CanTake(tier);
    }
    std::ranges::stable_sort(models, [](const AchieveListItemModel& a, const AchieveListItemModel& b) {
        return std::pair(!a.isGet, a.honor_id) < std::pair(!b.isGet, b.honor_id);
    });
    return models;
}

}  // namespace game
