#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <vector>

#include "ui/gve/difficulty_reward_ui.h"

namespace game {

using EndlessRewardModel = LevelReward;
using EndlessRewardItem = LevelRewardItem;
using EndlessRewardInfoItem = GveRewardIcon;
using EndlessRewardListAdapter = LevelRewardListAdapter;
using EndlessRewardBasicGridAdapter = GveRewardIconListAdapter;

// All rewards of a level of the abyss: those that are paid once, and those of each day. Behind a door they
// depend on the key, and on the mainland on its grade.
class EndlessRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetUseKeyId(int32_t use_key_id) { use_key_id_ = use_key_id; }
    // With `init`, the list begins at its start with all rows open.
    void SetRewardList(int32_t level, bool init);
    void OpenFirstReward() { OpenTab(GVE_REWARD_STATE::FIRST); }
    void OpenWaveReward() { OpenTab(GVE_REWARD_STATE::WAVE); }
    void SetShowReward(int32_t index, bool is_show);
    // Keeps room for a panel below the list; counts from the next SetRewardList on.
    void LeaveRoom(bool is_needed) { leaves_room_ = is_needed; }
    bool IsRewardHide(int32_t index) const { return hide_reward_list_.contains(index); }

    // The rows of each tab, marked by what the player has already got.
    static std::vector<EndlessRewardModel> First(int32_t level);
    static std::vector<EndlessRewardModel> Waves(int32_t level, int32_t use_key_id);

    GVE_REWARD_STATE rewardState = GVE_REWARD_STATE::FIRST;

    Widget<Button> firstbutton, wavebutton;
    Widget<Text> level_name_text;
    Widget<SceneObject> condition_gob;
    Widget<Text> text_condition;
    Widget<EndlessRewardListAdapter> endlessRewardListAdapter;

  private:
    void PlaceList();
    void OpenTab(GVE_REWARD_STATE state);
    void SetSelectState(Then then);

    int32_t current_level_ = 0, use_key_id_ = -1;
    bool leaves_room_ = false;
    std::set<int32_t> hide_reward_list_;  // by the places of their rows
};

}  // namespace game
