#pragma once

#include <cstdint>

#include "ui/lists/list_adapter.h"
#include "ui/rewards/reward_icons.h"

namespace game {

class LevelUpRewardUI;

// A level of the player in the strip of levels.
class LevelItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(int32_t level);

    Widget<LevelUpRewardUI> browser;
    Widget<Text> leveltext;
    Widget<Picture> noreceived;  // not reached yet
    Widget<Button> selectbutton;

  private:
    int32_t level_ = -1;
};
struct LevelGridAdapter : ListOf<int32_t, LevelItem> {};

// The rewards of all levels. The strip's middle one is shown in full.
class LevelUpRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void OnClose() { Object().SetActive(false); }
    int32_t Chosen() const { return chosen_; }

    Widget<Button> close_button;
    Widget<LevelGridAdapter> levelGridAdapter;
    Widget<Text> title_text, need_text;
    Widget<SceneObject> locktitle;  // what opens at the level
    Widget<Picture> lockimg;
    Widget<Text> lockText;
    Widget<RewardIcons> heroIcons, itemIcons;
    Widget<Text> nothing_text;

  private:
    void FillStrip();
    void UpdateSelect(int32_t level);
    void PageChange(int index) { SetReward(index + 1); }
    void SetReward(int32_t level);
    void DrawRow(int32_t level);

    int32_t chosen_ = 0;  // level
};

}  // namespace game
