#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/honours_records.h"
#include "net/messages/pvp_records.h"

namespace game {

struct PvpRankLevelInfo {
    // Answers whether the best rank of this season has risen. The first one hasn't.
    bool UpdateInfo(const S2C_PVPArenaRankInfo& info);

    int32_t rank_level = 0;
    int32_t rank_star = 0;
    int32_t season_top_rank_level = 0;
    int32_t season_top_rank_star = 0;
    int32_t season_win_count = 0;
    int32_t keep_win_count = 0;
    int32_t protect_point = 0;
};

struct PvpRankInfo {
    // Answers whether the best rank of this season has risen in either arena.
    bool SetData(const S2C_PVPRankInfo& info);
    // The better one of the two arenas.
    int32_t MaxRankLevel() const;
    int32_t MaxSeasonRankLevel() const;

    PvpRankLevelInfo normal_rank_level_info;
    PvpRankLevelInfo fair_rank_level_info;
    int32_t drawn_rank = 0;
    std::vector<int32_t> box_drawn_list;
};

struct SelfSeasonInfo {
    SelfSeasonInfo() = default;
    explicit SelfSeasonInfo(const S2C_PVPSeasonInfo& info);

    int32_t season_id = 0;
    int32_t rank_level = 0;
    int32_t rank_star = 0;
    int64_t time = 0;
    int32_t season_total_count = 0;
    int32_t season_win_count = 0;
};

// The seasons before this one.
struct PVPSeasonInfo {
    void SetData(const S2C_PVPSeasonInfos& infos);
    int32_t GetMaxRankLevel() const;
    // 0 for a season that the player has missed.
    int32_t GetSeasonMaxRankLevel(int32_t season_id) const;

    std::vector<SelfSeasonInfo> season_infos;
    std::vector<SelfSeasonInfo> fair_season_infos;
    // The best ever; they never fall.
    int32_t normal_rank_level = 0;
    int32_t fair_rank_level = 0;
};

struct PvpRanksData {
    PvpRankInfo pvp_rank_info;
};

class PvpRanks : public PvpRanksData {
  public:
    // Also queues a pop-up for the rank that opens the world's ranking.
    void SetPvpRankInfo(const S2C_PVPRankInfo& info);
    // Of all seasons.
    int32_t MaxRankLevel() const;
    bool IsSeasonRewardFinish() const;
    bool IsShowNextLevelReward() const { return false; }

    PVPSeasonInfo history_pvpSeasonInfo;
};

}  // namespace game
