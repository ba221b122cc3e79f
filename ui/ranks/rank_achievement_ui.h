#pragma once

#include <cstdint>

#include "net/messages/companion_records.h"
#include "net/messages/honours_records.h"
#include "ui/ranks/rank_page.h"

namespace game {

// The players with the most honour.
class RankAchievementUI : public RankPage {
  public:
    void Open();

  private:
    void SendRequest() override;
    void GetedRankList(const S2C_HonorRankListInfo& ranks);
    static RankLine LineOf(const S2C_HonorRankPlayerInfo& player, int32_t rank);
};
using AchievementRankListItem = RankFace;
using AchievementRankListAdapter = RankPlaces;

// Players who play with others for pay, of all times or of this week. Their data comes from another service,
// so this page asks no server.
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
