/*
 * Searches the ranks from the front for a team restriction and gives back the id of the first one
 * that fits.
 */
#include "config/managers/levels/pvp_level_campaign_config_manager.h"

namespace game {

int32_t PVPLevelCampaignConfigManager::GetTeamRankLevel(int32_t rank_level) const {
    const tolvi::Rows<PvpRankV2>& ranks = Data().pvp2_rank;
    // An empty table ends the loop at once, as 1 < 0 fails; subtracting 1 from an unsigned count
    // would wrap round instead.
    for (size_t at = 0; at + 1 < ranks.Count(); ++at) {
        const PvpRankV2* rank = ranks.Find(at);
        if (rank && rank->team_restrictions == rank_level) return rank->id;
    }
    return -1;
}

}  // namespace game

INSTANCE(game::PVPLevelCampaignConfigManager)
