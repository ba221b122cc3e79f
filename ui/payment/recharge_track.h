#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

struct MoneyRewardVO;

// What the player gets for having paid so much in all.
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

// All of that along a bar. The shop keeps it hidden: scripts show it for as long as such an offer holds.
class RechargeTrack : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `geted_list`: what each of those took that he has already had.
    void UpdateRewardList(const std::vector<int32_t>& geted_list);
    // How much of the bar is filled with so much, where the rewards stand at equal distances.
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
