#pragma once

#include <cstdint>

#include "engine/ui/drop_down.h"
#include "ui/ranks/rank_board.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tower/tower_screen.h"

namespace game {

struct TowerRankRewardVO;

// What a rank is worth.
class TowerHomeRankRewardItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const TowerRankRewardVO* tier);

    Widget<Text> rank_text;
    Widget<RewardIcons> rewardIcons;
};
struct TowerHomeRankRewardListAdapter : ListOf<const TowerRankRewardVO*, TowerHomeRankRewardItem> {};
using TowerEnterRankListAdapter = RankPlaces;
using TowerHomeRankListAdapter = RankPlaces;

// Who has climbed how well: by all points together, by the best climb, and by that on each difficulty.
class TowerHomeRankUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Of the server, from 1.
    enum Board { best_climb = 1, all_points = 2 };

    // That board comes first, and its ranks are worth something.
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
    void TakeRanks(const S2C_TowerRankListInfo& ranks);
    void FillRewards();
    RankLine LineOf(const S2C_TowerRankPlayerInfo& player, int32_t rank) const;

    Board first_ = all_points;
    int32_t board_ = all_points;
    int32_t current_page_ = -1;
};
using TowerEnterRankUI = TowerHomeRankUI;

}  // namespace game
