#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/gve/difficulty_reward_ui.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The daily reward for a band of waves.
struct EndlessTodayWaveModel {
    int32_t index = 0;  // of the band
    int32_t level = 0;
    int32_t maxwave = 0, minwave = 0;  // where it ends, and where the one before it does
    int32_t curwave = 0;               // for which the player was paid today
    bool received = false;
    int32_t use_key_id = -1;

    // Which part of the band the player has passed, from 0 to 1.
    float Share() const;
    // The bands in the order of the level; `received` is the last wave for which the player was paid.
    static std::vector<EndlessTodayWaveModel> Of(int32_t level, int32_t received, int32_t key);
};

// A band and its reward. A touch lists all of it.
class EndlessTodayWaveItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const EndlessTodayWaveModel& model);
    void ShowReward() const;

    Widget<Button> show_info_button;  // all of it
    Widget<SceneObject> next_gob;     // behind what comes next
    Widget<Text> wave_text;
    Widget<ProgressBar> wave_bar;
    Widget<Picture> reward_icon;  // of the level
    Widget<SceneObject> receivedImg;

  private:
    EndlessTodayWaveModel model_;
};
struct EndlessTodayWaveAdapter : ListOf<EndlessTodayWaveModel, EndlessTodayWaveItem> {};

using EndlessWaveRewardTipItem = RewardItem;
using EndlessRewardTipAdapter = RewardIcons;

// Lists the whole reward of a band.
class EndlessWaveRewardTipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level, int32_t index);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Text> wave_text;
    Widget<RewardIcons> rewardIcons;
};

// Pays the daily rewards for all waves that the player has passed alone before, without a battle: once a day,
// for an item.
class EndlessSweepUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t level);
    void SweepClick();

    Widget<Text> title_text, note_text;
    Widget<CurrencyItem> cost_item;
    Widget<SceneObject> num_gob;
    Widget<Text> num_text;  // how many he has
    Widget<Button> sweep_button;

  private:
    void SetItemData();

    int32_t level_ = 0;
};

}  // namespace game
