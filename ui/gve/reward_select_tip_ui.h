#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

struct S2C_IntHolder;

// A multiple of the rewards, for more energy. Players with a noble or god level have further ones.
class RewardSelectItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetVipData(int32_t multiple_num, int32_t vip_num, int32_t current_level);
    void SetGodData(int32_t multiple_num, int32_t god_num, int32_t current_level);

    Widget<Text> multiple_text, condition_text, energy_text;
    Widget<SceneObject> chosen_gob;
    Widget<Button> choose_button;

  private:
    void Fill(int32_t multiple_num, int32_t limit_level, int32_t current_level, bool is_vip);
    void OnChoose();
    std::string Condition() const;

    int32_t multiple_num_ = 1, limit_level_ = 0, current_level_ = 0;
    bool is_vip_ = true;
};

// The player chooses how many times a victory pays. Also tells how long battles still bring more because he
// was away.
class RewardSelectTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void Close() { Object().SetActive(false); }
    // The server has changed the multiple. By then the window may be closed.
    static void Take(const S2C_IntHolder& multiple);

    Widget<Text> offline_text, offline_desc;
    Widget<engine::ProgressBar> offline_bar;
    engine::Template<RewardSelectItem> item_template;
    Widget<Button> close_button;

  private:
    void Refresh();
    void ShowTimeAway();

    RowPool<RewardSelectItem> item_list_;
    int32_t current_level_ = 0;
};

// Shows the chosen multiple, with a bar while the time away still counts. A touch opens the choice. Hidden
// for levels that cost no energy.
class MultipleReward : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetLevel(int32_t level);
    // The multiple that counts in this level; 1 for levels that pay once.
    static int32_t Of(int32_t level);
    // Tells the energy that a victory costs, and for how much of the multiple the player has enough. Returns
    // false, and tells nothing, for levels that cost none.
    static bool TellCost(const Widget<Text>& text, int32_t level);

    Widget<Button> activate_reward_btn;
    Widget<engine::ProgressBar> offline_bar;

  private:
    void RefreshMultipleReward();

    int32_t level_ = 0;
};

}  // namespace game
