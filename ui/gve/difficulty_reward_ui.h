#pragma once

#include <cstdint>
#include <set>

#include "ui/base/row_pool.h"
#include "ui/gve/level_rewards.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_item.h"

namespace game {

// One thing that a level gives.
class GveRewardIcon : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const ItemAnyInfo& info, bool has_name = false);
    void SetReceived(bool is_received) { rewarditem->SetGeted(is_received); }

    Widget<RewardItem> rewarditem;
    Widget<SceneObject> probability_gob;  // holds one of several things, with odds that can be looked up
};
using GveRewardIconListAdapter = RowPool<GveRewardIcon>;
using GVEFinalDamageAwardItemCell = GveRewardIcon;

// All that a level gives for one condition.
class LevelRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnShow() override;

    void SetData(const LevelReward& reward);

    Widget<Text> title_text;
    Widget<Button> show_reward_button, hide_reward_button;
    Widget<SceneObject> received_gob, double_gob;
    engine::Template<GveRewardIcon> icon_template;

  private:
    RowPool<GveRewardIcon> icons_;
    int32_t index_ = -1;
};
using DifficultyFirstRewardItem = LevelRewardItem;
using DifficultyWaveRewardItem = LevelRewardItem;
using GVEFinalDamageAwardItem = LevelRewardItem;
using GveHallDifficultRewardItem = LevelRewardItem;

struct LevelRewardListAdapter : ListOf<LevelReward, LevelRewardItem> {};
using DiffLevelFirstRewardAdapter = LevelRewardListAdapter;
using DiffLevelWaveRewardAdapter = LevelRewardListAdapter;
using DiffLevelWeekRewardAdapter = LevelRewardListAdapter;
using GveHallRewardListAdapter = LevelRewardListAdapter;

enum class GVE_REWARD_STATE { FIRST, WAVE };

// The rewards of a level, for the first time and for each time. Weekly levels only have the latter, hard ones
// only the former: these have many rows, so the player can fold them.
class DifficultyRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows the rewards of a level, beginning with the first tab.
    void SetLevel(int32_t level);

    Widget<Button> firstbutton, wavebutton;
    Widget<Text> tips_text;             // in their place, for a level of the week
    Widget<Button> create_room_button;  // for a hard level, at once
    Widget<SceneObject> pass_gob;       // that the player has won
    Widget<LevelRewardListAdapter> reward_list;

  private:
    void SetButton();
    void CreateRoomClick();
    void RefreshReward();
    void Fill(Then then);
    void SetShowReward(int32_t index, bool is_show);

    int32_t curlevel_ = -1;
    std::set<int32_t> hidden_rewards_;  // by the places of their rows
};
using DifficultyWeekRewardUI = DifficultyRewardUI;
using GveHallDifficultyRewardUI = DifficultyRewardUI;

}  // namespace game
