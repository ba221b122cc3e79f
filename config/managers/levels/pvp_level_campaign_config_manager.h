/*
 * Answers questions about PVP out of one config table, which the base class hands out through
 * Data(). The getters lend references or pointers into that table or return plain numbers, and the
 * class adds no state of its own. Lists by season are put together anew on each call, so a caller
 * that needs one often should keep it.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/mode_campaigns.h"

namespace game {

// Ranks, seasons and battle levels of PVP. Ranks are found by their places in the table.
class PVPLevelCampaignConfigManager
    : public tolvi::ManifestData<PVPLevelCampaignConfigManager, PVPLevelCampaignConfigVO> {
  public:
    const PVPLevelCampaignConfigVO& GetPVPLevelCampaignConfigVO() const { return Data(); }
    // The type picks the outer list and the level the place within it, the reverse of the
    // parameter order. Neither is shifted: (3, 1) reads pvp_level_campaign[1][3].
    int32_t GetBattleLevel(int32_t pvp_battle_level, int32_t pvp_battle_type) const {
        return ItemAt(ItemAt(Data().pvp_level_campaign, pvp_battle_type), pvp_battle_level);
    }
    const tolvi::Rows<PvpRank>& GetRanks() const { return Data().pvp_rank; }
    const PvpRank* GetPvpRank(int32_t id) const { return Required(Data().pvp_rank, id); }
    const PvpRankV2* GetRankV2VO(int32_t id) const { return Required(Data().pvp2_rank, id); }
    const std::string& GetRankName(int32_t id) const { return FieldOf(GetRankV2VO(id), &PvpRankV2::name); }
    // The rank with this team restriction, the last one left out; -1 without one.
    int32_t GetTeamRankLevel(int32_t rank_level) const;

    const tolvi::Rows<PvpSeason>& GetPvpSeason() const { return Data().pvp_season; }
    // From season 1.
    const PvpSeason* GetPvpSeasonVO(int32_t season_id) const {
        // Season 1 stands in row 0, so the rows must follow the season numbers without gaps.
        return Required(Data().pvp_season, season_id - 1);
    }
    const tolvi::Rows<PvpSeasonBoxAward>& GetSeasonBoxAward() const { return Data().season_award; }
    // The vector is the caller's, but its pointers lead to rows that stay in the table.
    std::vector<const SeasonRankAward*> GetSeasonRankAward(int32_t season) const {
        return AllWhere(Data().season_rank_award, &SeasonRankAward::season, season);
    }
    // Same row type as GetSeasonRankAward, read from the separate world table.
    std::vector<const SeasonRankAward*> GetSeasonRankWorldAward(int32_t season) const {
        return AllWhere(Data().season_rank_award_world, &SeasonRankAward::season, season);
    }
    int32_t GetMatchConfirmCD() const { return Data().match_confirm_cd; }
};

}  // namespace game
