#pragma once

#include <cstdint>

#include "base/event.h"
#include "config/records/shop.h"
#include "engine/templates/fields.h"
#include "ui/battle/field/field_view.h"
#include "ui/payment/vip_badge.h"
#include "ui/rewards/reward_icons.h"
#include "ui/tips/item_showcase.h"

namespace game::EVENT_DEFINE {

EVENT(NOBLE_SHOW_WELFARE)
EVENT(NOBLE_SHOW_SCORE_SYSTEM)
EVENT(NOBLE_REWARD_CHOOSED, int32_t)  // a reward's place in the list

}  // namespace game::EVENT_DEFINE

namespace game {

// A noble level, and how much experience the player needs for it.
class VipShopNoblePanel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // For the player's own level it tells of the next one; with `preview` of `lv` itself.
    void UpdateInfo(int32_t lv, int32_t exp, bool preview);
    // The whole experience that a level needs; 0 for an unknown level.
    static int32_t GetExp(int32_t lv);
    // The highest level that players may see.
    static int32_t Highest();

    Widget<VipBadge> badge;
    Widget<Text> txt_level;  // the player's own
    Widget<Text> txt_next_level, txt_need_exp, txt_lv_max;
    Widget<engine::ProgressBar> exp_bar;
    Widget<Button> btn_noble_welfare, btn_score_system;
};

// A large picture of a reward as it's used: a hero or a pet, a map with its film, ornaments on the player.
class NobleRewardPreview : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // `vip` is the noble level that cards for nobles show.
    void Show(const ItemAnyInfo& reward, int32_t vip);

    Widget<SceneObject> hero_gob, pet_gob;
    Widget<FieldView> map_gob;
    Widget<Picture> item_icon;
    Widget<ItemShowcase> showcase;
    Widget<Text> txt_name, vip_level, txt_desc;

  private:
    void SetSpineAnim(int32_t id);
};

class NoblePrivilegeUI;
class NoblePrivilegeItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct RewardData {
        ItemAnyInfo reward;
        bool is_finished = false;  // the player has it
        int32_t index = 0;
    };
    void SetData(const RewardData& shown);

    Widget<NoblePrivilegeUI> privilegeUI;  // around it
    Widget<SceneObject> choose_gob;
    Widget<RewardItem> rewardItem;
    Widget<Button> btn_click;

  private:
    void OnChooseItem(int32_t index) { choose_gob.SetActive(index == cur_idx_); }

    int32_t cur_idx_ = 0;
};
struct NoblePrivilegeGridAdapter : GridOf<NoblePrivilegeItem::RewardData, NoblePrivilegeItem> {};

// The rewards of the noble levels, up to the chosen one.
class NoblePrivilegeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void UpdateRewards(int32_t cur_lv);
    int32_t Chosen() const { return chosen_; }

    Widget<VipShopNoblePanel> noblePanel;
    Widget<Button> btn_left, btn_right;
    Widget<NobleRewardPreview> preview;
    Widget<Text> txt_score;  // experience that the player has collected
    Widget<NoblePrivilegeGridAdapter> sv;

  private:
    void OnBtnLeft() { UpdateRewards(cur_preview_level_ - 1); }
    void OnBtnRight() { UpdateRewards(cur_preview_level_ + 1); }
    void OnChooseReward(int32_t index);
    void TakePlayer();
    void ShowScore();

    int32_t cur_preview_level_ = 1;
    int32_t own_level_ = 0;  // for which the rewards are sorted
    int32_t chosen_ = 0;     // place of the reward that is shown
    std::vector<ItemAnyInfo> data_list_;
};

class NobleScoreSystemItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void InitData(int32_t lv, int32_t score);

    Widget<VipBadge> badge;
    Widget<Text> txt_name;
};

class NobleScoreListAdapter : public ListAdapter<MoneyRewardVO, NobleScoreSystemItem> {
  protected:
    void Draw(NobleScoreSystemItem& row, const MoneyRewardVO& level, int index) override;
};

// Lists all levels with the experience that they need.
class NobleScoreSystemUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }

    Widget<Button> btn_bg_close, btn_close;
    Widget<Text> txt_tips;
    Widget<NobleScoreListAdapter> item_list;

  private:
    void Close() { Object().SetActive(false); }
    void UpdateBadgeList();
};

using NobleLevelUpCell = RewardItem;

// The rewards that a level brings once, and each week.
class NobleWelfareUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void ShowLevelReward(int32_t lvl);

    Widget<Button> btn_bg_close, btn_close, btn_left, btn_right;
    Widget<VipBadge> badge;
    Widget<Text> txt_level;
    Widget<RewardIcons> reward_list, welfare_list;

  private:
    void Close() { Object().SetActive(false); }
    void OnButtonLeft() { ShowLevelReward(showLvl_ - 1); }
    void OnButtonRight() { ShowLevelReward(showLvl_ + 1); }

    int32_t showLvl_ = 1;
};

}  // namespace game
