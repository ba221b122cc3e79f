#pragma once

#include <cstddef>
#include <cstdint>

#include "app/stores/belongings/hero_step.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

struct S2C_Lobby_Error;

// Takes a step of a hero, gold and with its price: wherever one can be raised. Held, it goes on from level to
// level. While something is missing, a press tells where to get it.
//
//     growth_button->Show(HeroStep::ToLevel(skin));
//
// Who shows it draws it anew at "REFRESH_USER_GVE_CARDBACKPACK", which comes before the effects.
class GrowthButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Paid with this one of its items.
    void Show(const HeroStep& step, size_t choice = 0);
    const HeroStep& Step() const { return step_; }

    // Where a page has more to say of it, that's opened in place of a break or a new quality.
    Callback<void(HeroStep::To to)> look_first;
    // A level is there.
    Callback<void()> raised;

    Widget<Button> btn_levelUp;
    Widget<Picture> icon;
    Widget<Text> step_text, price_text;
    Widget<Button> btn_disLevelUp;  // in front, as long as he can't

  private:
    void Press();
    void Begin();
    void GoOnHeld();
    void Take();
    void TellWhatIsMissing();
    void OnLevelUp();
    void OnQualityUp();
    void OnRefused(const S2C_Lobby_Error& error);
    void GoOn();

    HeroStep step_;
    size_t choice_ = 0;
    HeroStep asked_;        // what the server is asked for
    bool is_held_ = false;  // long enough that it goes on from level to level
};

}  // namespace game
