#include "ui/ranks/season_reward_preview_ui.h"

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "app/stores/settings.h"
#include "app/text/game_utils.h"
#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "net/messages/pvp_records.h"

namespace game {

namespace {

std::vector<const SeasonRankAward*> AwardsOf(Enumn_SeasonRewardType type, int32_t season) {
    const auto& duels = PVPLevelCampaignConfigManager::Instance();
    const auto& levels = LevelCampaignConfigManager::Instance();
    switch (type) {
        case Enumn_SeasonRewardType::PVP_SERVER:
            return duels.GetSeasonRankAward(season);
        case Enumn_SeasonRewardType::PVP_WORLD:
            return duels.GetSeasonRankWorldAward(season);
        case Enumn_SeasonRewardType::Gve:
            return AllRows(levels.GetSeasonRankAward());
        case Enumn_SeasonRewardType::GveMore:
            return AllRows(levels.GetSeasonRankAwardMore());
    }
    return {};
}

}  // namespace

void SeasonRewardPreviewUI::Open(Enumn_SeasonRewardType type) {
    const bool is_duel =
        type == Enumn_SeasonRewardType::PVP_SERVER || type == Enumn_SeasonRewardType::PVP_WORLD;
    const PvpSeason* season =
        PVPLevelCampaignConfigManager::Instance().GetPvpSeasonVO(GameUtils::GetSeason());
    RankPrizesUI::Page page;
    for (const SeasonRankAward* award : AwardsOf(type, FieldOf(season, &PvpSeason::season_id))) {
        RankPrize prize =
            RankPrize::Of(award->rank, award->type,
                          RewardLists::GetAnyInfoList(award->resource_reward, award->item_reward));
        if (award->rank == RankPrize::for_taking_part) {
            prize.note = TextOf(is_duel ? "SYSTEM_TIPS_476" : "SYSTEM_TIPS_483");
            if (is_duel)
                prize.badge = {
                    .rank_level_info = {.rank_level = SettingOr(SYSTEMCONFIG_ID::PVP_REWARD_RANK, 0)}};
        }
        page.prizes.push_back(std::move(prize));
    }
    const std::string_view title = is_duel                               ? "SYSTEM_TIPS_681"
                                   : type == Enumn_SeasonRewardType::Gve ? "SYSTEM_TIPS_682"
                                                                         : "SYSTEM_TIPS_683";
    const auto date = [&](std::vector<int32_t> PvpSeason::*time) {
        return GameUtils::GetSeasonTime(FieldOf(season, time));
    };
    RankPrizesUI::Open(TextOf(title),
                       TextOf("SYSTEM_TIPS_680", {date(&PvpSeason::start_time), date(&PvpSeason::end_time)}),
                       {page});
}

void PvpRankRewardUI::Open(const S2C_PvpLevelRewardList& levels) {
    const auto& table = PVPLevelCampaignConfigManager::Instance();
    const auto name_of = [&](int32_t rank) {
        return TextOf(FieldOf(RowAt(table.GetPVPLevelCampaignConfigVO().pvp2_rank, rank), &PvpRankV2::name));
    };
    RankPrizesUI::Page reached{.name = TextOf("PVP_REWARDS_OF_RANKS"), .prizes = {}};
    for (const S2C_PvpLevelReward& level : levels.list) {
        reached.prizes.push_back(
            {.places = name_of(level.level), .note = {}, .rewards = RewardLists::GetAnyInfoList(level)});
    }
    RankPrizesUI::Page season{.name = TextOf("SYSTEM_TIPS_505"), .prizes = {}};
    for (const PvpRank* rank : AllRows(table.GetRanks())) {
        season.prizes.push_back(
            {.places = name_of(rank->id),
             .note = {},
             .rewards = RewardLists::GetAnyInfoList(rank->season_reward, std::vector<int32_t>())});
    }
    RankPrizesUI::Open(TextOf("PVP_REWARDS"), "", {reached, season});
}

}  // namespace game
