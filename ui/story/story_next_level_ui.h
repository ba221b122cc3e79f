#pragma once

#include "base/singleton_component.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// Over the field of a level that was won: what it has brought, and the way on to the next one.
class StoryNextLevelUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t won_level);
    // When there's too little for a level.
    static void OfferStamina();

    // Whoever opens it goes on with these.
    Widget<Button> button_close, button_next;
    Widget<Button> button_sweep;  // wins the same level once more, without a battle
    Widget<Text> level_name, next_name;
    Widget<RewardIcons> reward_icons;
    Widget<Text> power_num, sweep_power_num;  // what the next one costs, and a sweep
    Widget<Text> sub_power_num;               // what the player has

  private:
    void Sweep();
    void ShowStamina();

    int32_t curLevel = 0;
};

// Hides the field while its next level is made.
class StoryVeil final : public engine::View {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Close(const Callback<void()>& then);
    void Part();

  private:
    void FadeTo(float opacity, const Callback<void()>& then);
};

class StoryBattleSceneCanvasUI : public tolvi::SingletonOnHierarchy<StoryBattleSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    // When the field is hidden.
    void OpenNextLevel(int32_t won_level);

    Widget<StoryVeil> bg_animation;
    Widget<StoryNextLevelUI> storyNextLevelUI;
};

}  // namespace game
