#pragma once

#include <vector>

#include "app/text/reward_lists.h"
#include "ui/rewards/reward_item.h"

namespace game {

// Rewards in a strip or a grid, in the order that all lists of rewards have. They can appear one after the
// other.
//
//     reward_icons->SetData(reward);  // an S2C_UserReward, or what else RewardLists can read
class RewardIcons : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    template <class... Rewards>
    void SetData(const Rewards&... rewards) {
        SetData(RewardLists::GetAnyInfoList(rewards...));
    }
    void SetData(std::vector<ItemAnyInfo> list);
    // Shows them in their own order, and marks nothing as new: what a bag holds, or what a level brings.
    template <class... Rewards>
    void SetListed(const Rewards&... rewards) {
        SetListed(RewardLists::GetAnyInfoList(rewards...));
    }
    void SetListed(std::vector<ItemAnyInfo> list);
    // Adds the extra rewards for the time away. Without any, nothing changes.
    void SetDataExtra(const S2C_UserReward& reward);

    void SetShowName(bool is_show, bool is_color) {
        is_show_name = is_show;
        is_color_name = is_color;
    }
    void SetRewardAnimatin(bool is_animation) { show_reward_animation = is_animation; }

    // Set by the layout, or before the next fill.
    bool is_show_item_effect = false, show_reward_animation = false;
    bool is_show_name = true, is_color_name = false;
    int32_t Count = 0;  // in the last fill

    engine::Template<RewardItem> reward_template;
    Widget<SceneObject> reward_parent;
    Widget<MailRewardBasicGridAdapter> mailRewardBasicGridAdapter;  // takes the place of the cells below
    std::vector<Widget<RewardItem>> item_list;  // made so far; those that are not needed are hidden

  private:
    enum class Extra { No, Yes };
    void SetRewardList(const std::vector<ItemAnyInfo>& list, Extra extra);
    engine::Routine FillGrid(std::vector<ItemAnyInfo> list);
    void HideAll();
    RewardItem& TakeCell(size_t index);
};

// For long lists: a few cells are reused while the player scrolls.
class RewardGridIcons : public RewardIcons {
  public:
    void ListFields(engine::FieldList& list) override;
};

}  // namespace game
