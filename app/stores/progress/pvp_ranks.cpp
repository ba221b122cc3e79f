#include "app/stores/progress/pvp_ranks.h"

#include <algorithm>

#include "app/stores/lookups.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"

namespace game {

bool PvpRankLevelInfo::UpdateInfo(const S2C_PVPArenaRankInfo& info) {
    const int32_t old_top = season_top_rank_level;
    rank_level = info.rank_level_info.rank_level;
    rank_star = info.rank_level_info.rank_star;
    season_top_rank_level = info.season_top_rank_level_info.rank_level;
    season_top_rank_star = info.season_top_rank_level_info.rank_star;
    season_win_count = info.season_win_count;
    keep_win_count = info.keep_win_count;
    protect_point = info.protect_point;
    return old_top > 0 && old_top < season_top_rank_level;
}

bool PvpRankInfo::SetData(const S2C_PVPRankInfo& info) {
    drawn_rank = info.drawn_rank;
    box_drawn_list = info.box_drawn_list;
    const bool has_normal_risen = normal_rank_level_info.UpdateInfo(info.normal_rank_info);
    const bool has_fair_risen = fair_rank_level_info.UpdateInfo(info.fair_rank_info);
    return has_normal_risen || has_fair_risen;
}
int32_t PvpRankInfo::MaxRankLevel() const {
    return std::max(normal_rank_level_info.rank_level, fair_rank_level_info.rank_level);
}
int32_t PvpRankInfo::MaxSeasonRankLevel() const {
    return std::max(normal_rank_level_info.season_top_rank_level, fair_rank_level_info.season_top_rank_level);
}

SelfSeasonInfo::SelfSeasonInfo(const S2C_PVPSeasonInfo& info)
    : season_id(info.season_id),
      rank_level(info.rank_level_info.rank_level),
      rank_star(info.rank_level_info.rank_star),
      time(info.time),
      season_total_count(info.season_total_count),
      season_win_count(info.season_win_count) {}

void PVPSeasonInfo::SetData(const S2C_PVPSeasonInfos& infos) {
    season_infos = VectorOf<SelfSeasonInfo>(infos.season_infos);
    fair_season_infos = VectorOf<SelfSeasonInfo>(infos.fair_season_infos);
    for (const SelfSeasonInfo& season : season_infos) {
        normal_rank_level = std::max(normal_rank_level, season.rank_level);
    }
    for (const SelfSeasonInfo& season : fair_season_infos) {
        fair_rank_level = std::max(fair_rank_level, season.rank_level);
    }
}
int32_t PVPSeasonInfo::GetMaxRankLevel() const {
    return std::max(normal_rank_level, fair_rank_level);
}
int32_t PVPSeasonInfo::GetSeasonMaxRankLevel(int32_t season_id) const {
    int32_t level = 0;
    for (const SelfSeasonInfo& season : season_infos) {
        if (season.season_id == season_id) level = season.rank_level;
    }
    return level;
}

void PvpRanks::SetPvpRankInfo(const S2C_PVPRankInfo& info) {
    const int32_t best_before = MaxRankLevel();
    if (!pvp_rank_info.SetData(info)) return;
    const int32_t best = pvp_rank_info.MaxSeasonRankLevel();
    if (best_before >= best) return;  // the other arena, or an earlier season, has come as far
    const SystemVO* world_rank = Setting(SYSTEMCONFIG_ID::WORLDRANK_OPEN);
    if (!world_rank || world_rank->intvalue != best) return;
    Store<PopUpQueue>().AddAnyPop({.pop_type = AnyUpPop_Type::PVP_LEVELUP, .pop_value = best});
}
int32_t PvpRanks::MaxRankLevel() const {
    return std::max(history_pvpSeasonInfo.GetMaxRankLevel(), pvp_rank_info.MaxSeasonRankLevel());
}
bool PvpRanks::IsSeasonRewardFinish() const {
    return !FirstWhere(
        PVPLevelCampaignConfigManager::Instance().GetSeasonBoxAward(),
        [this](const PvpSeasonBoxAward& box) { return !Has(pvp_rank_info.box_drawn_list, box.id); });
}

}  // namespace game
