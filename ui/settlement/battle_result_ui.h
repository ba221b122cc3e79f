#pragma once

#include "engine/animation/figure.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The banner over the field: won or lost. At the end of its animation it raises
// "BUTTON_CONTINUE_PLAY_ANIMATION_OVER", and the player can go on.
class BattleResultUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void Open(bool is_win);
    void Close() { Object().SetActive(false); }

    Widget<engine::Figure> win_effect, lose_effect;
    Widget<Button> btn_close;       // goes on; whoever leads on unlocks it
    Widget<SceneObject> close_gob;  // says so

  private:
    void Stay();
};

}  // namespace game
