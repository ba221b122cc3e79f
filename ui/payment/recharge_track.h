#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct MoneyRewardVO;

// A reward for having paid a certain sum in all.
class VipMoneyRewardItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        const MoneyRewardVO* reward = nullptr;
        bool is_geted = false;
    };
    void SetData(const Shown& shown);

    Widget<RewardIcons> rewardIcons;
    Widget<Text> progress_text;
    Widget<SceneObject> lock_gob, can_get_gob, geted_gob;
    Widget<Button> btn_receive;

  private:
    void ReceiveBtnClick();

    int32_t vip_exp_ = 0;
};

struct VipMoneyRewardListAdapter : ListOf<VipMoneyRewardItem::Shown, VipMoneyRewardItem> {};

// All such rewards along a bar. The shop keeps it hidden: scripts show it as long as such an offer is valid.
class RechargeTrack : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `geted_list` has the sums of rewards that the player has already taken.
    void UpdateRewardList(const std::vector<int32_t>& geted_list);
    // How much of the bar is filled for this sum. The rewards stand at equal distances, whatever the sums
    // are.
    static float FillOf(int32_t exp, const std::vector<int32_t>& thresholds);

    Widget<Button> btn_close;
    Widget<engine::ProgressBar> reward_bar;
    Widget<Text> current_bar_text;
    Widget<VipMoneyRewardListAdapter> item_list;

  private:
    void FillList();
    void UpdateBar();

    std::vector<int32_t> reward_state_list_;
};

}  // namespace game
