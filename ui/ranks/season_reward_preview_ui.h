#pragma once

#include <cstdint>

#include "base/event.h"
#include "ui/ranks/rank_prizes_ui.h"

namespace game {

struct S2C_PvpLevelRewardList;

enum class Enumn_SeasonRewardType : int32_t { PVP_SERVER = 0, Gve = 1, GveMore = 2, PVP_WORLD = 3 };

namespace EVENT_DEFINE {
EVENT(OPEN_SEASON_REWARD_PREVIEW_UI, Enumn_SeasonRewardType)
}

// The rewards of a leaderboard at the end of the season.
struct SeasonRewardPreviewUI {
    static void Open(Enumn_SeasonRewardType type);
};
using SeasonRewardItem = RankPrizeItem;
using SeasonRewardPreviewListAdapter = RankPrizeListAdapter;

// The rewards of all PVP ranks: for reaching them, and at the end of the season.
struct PvpRankRewardUI {
    static void Open(const S2C_PvpLevelRewardList& levels);
};
using PvpRankHeroUI = PvpRankRewardUI;
using PvpRankSeasonRewardUI = PvpRankRewardUI;
using PvpRankHeroItem = RankPrizeItem;
using PvpRankHeroListAdapter = RankPrizeListAdapter;
using PvpRankRewardItem = RewardItem;
using PvpRankSeasonRewardItem = RewardItem;

}  // namespace game
