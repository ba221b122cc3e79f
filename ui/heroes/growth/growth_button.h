#pragma once

#include <cstddef>
#include <cstdint>

#include "app/stores/belongings/hero_step.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// The buttons for the next step of a hero's growth, with its price: one for levels, which goes on as long as
// it's held, and one elsewhere for all else, so that nobody who taps his way through the levels pays for a
// break. While something is missing, a press tells where to get it.
//
//     growth_button->Show(HeroStep::ToLevel(skin));
//
// A screen that shows it calls Show again at "REFRESH_USER_GVE_CARDBACKPACK", which comes before the effects.
class GrowthButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // `choice` tells with which of its items the step is paid.
    void Show(const HeroStep& step, size_t choice = 0);
    const HeroStep& Step() const { return step_; }

    // Set by screens that have a page of their own for a break or a new quality: that opens first, instead of
    // taking the step.
    Callback<void(HeroStep::To to)> look_first;
    // Called when the hero has reached a new level.
    Callback<void()> raised;

    Widget<Button> btn_levelUp, btn_break;
    Widget<Text> lvup_text, break_text;  // what they cost
    Widget<Button> btn_disLevelUp;       // in front, as long as he can't

  private:
    void Take();
    void TellWhatIsMissing();
    void OnTaken(const HeroStep& step);
    void OnRefused(const S2C_Lobby_Error& error);
    void GoOn();

    HeroStep step_;
    size_t choice_ = 0;
    bool is_held_ = false;  // long enough that it goes on from level to level
};

}  // namespace game
