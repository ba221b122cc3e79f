#pragma once

#include <cstdint>

#include "engine/ui/drop_down.h"
#include "ui/ranks/rank_board.h"
#include "ui/ranks/rank_prizes_ui.h"
#include "ui/tower/tower_screen.h"

namespace game {

using TowerHomeRankRewardItem = RankPrizeItem;
using TowerHomeRankRewardListAdapter = RankPrizeListAdapter;
using TowerEnterRankListAdapter = RankPlaces;
using TowerHomeRankListAdapter = RankPlaces;

// Rankings: by the sum of all points, by the best climb, and by the best climb on each difficulty.
class TowerHomeRankUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Numbers of the server's rankings.
    enum Board { best_climb = 1, all_points = 2 };

    // Opens with this ranking, the one whose ranks have rewards.
    void Open(Board first = all_points);
    void Close() { Object().SetActive(false); }
    void SetPage(int32_t page);

    Widget<engine::DropDown> dropdown;
    Widget<Button> rank_button, reward_button;
    Widget<RankBoard> board;
    Widget<TowerHomeRankRewardListAdapter> rankRewardListAdapter;
    Widget<Button> close_button;

  private:
    void Choose(int option);
    void TakeRanks(int32_t of, const S2C_TowerRankListInfo& ranks);
    void FillRewards();
    RankLine LineOf(const S2C_TowerRankPlayerInfo& player, int32_t rank) const;

    Board first_ = all_points;
    int32_t current_page_ = -1;
};
using TowerEnterRankUI = TowerHomeRankUI;

}  // namespace game
