#pragma once

#include <cstdint>

#include "net/messages/companion.h"
#include "net/messages/honours.h"
#include "ui/ranks/rank_page.h"

namespace game {

// Who has the most honour.
class RankAchievementUI : public RankPage {
  public:
    void OnShow() override;

    void Open(int32_t player);

  private:
    void SendRequest() override;
    void GetedRankList(const S2C_HonorRankListInfo& ranks);
    static RankLine LineOf(const S2C_HonorRankPlayerInfo& player, int32_t rank);
};
using AchievementRankListItem = RankFace;
using AchievementRankListAdapter = RankPlaces;

// Who plays with others for a living: of all times, or of this week. Another service tells of them, so nobody
// is asked here.
class RankAccompanyUI : public RankPage {
  public:
    void OnShow() override;

    void Open();

  private:
    void SendRequest() override {}
    void UpdateData(const S2C_PlayWithRankOrder& ranks);
};
using RankLevelItem = RankFace;
using RankLevelListAdapter = RankPlaces;

}  // namespace game
