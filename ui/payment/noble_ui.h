#pragma once

#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/rewards/reward_item.h"

namespace game {

// A noble level, and how much experience is missing to it.
class VipShopNoblePanel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Of the player's own level the next one is told of; of one that is looked at (`preview`) that itself.
    void UpdateInfo(int32_t lv, int32_t exp, bool preview);
    // What the level takes in all; 0 for one that there isn't.
    static int32_t GetExp(int32_t lv);
    // The highest one that players may know of.
    static int32_t Highest();

    Widget<Text> txt_level, txt_need_exp;
    Widget<engine::ProgressBar> exp_bar;
};

// What the noble levels bring, up to the one that is looked at.
class NoblePrivilegeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void UpdateRewards(int32_t cur_lv);

    Widget<VipShopNoblePanel> noblePanel;
    Widget<Button> btn_left, btn_right;
    engine::Template<RewardItem> reward_template;

  private:
    void OnBtnLeft() { UpdateRewards(cur_preview_level_ - 1); }
    void OnBtnRight() { UpdateRewards(cur_preview_level_ + 1); }

    int32_t cur_preview_level_ = 1;
    RowPool<RewardItem> rewards_;
};

}  // namespace game
