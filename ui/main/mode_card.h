#pragma once

#include "ui/base/basic_ui_screen.h"
#include "ui/main/hall_mode.h"

namespace game {

class ModeCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const HallMode* mode);
    void ShowNote();  // in place of how far the player is
    // Called when the button of a mode has been pressed.
    static void Enter(const HallMode& mode, const Widget<Button>& button);

    const HallMode* mode = nullptr;
    Widget<SceneObject> landscape_gob;
    Widget<Picture> mode_icon;
    Widget<Text> name_text, note_text;
    Widget<SceneObject> new_gob;
    Widget<Button> mode_button;
};

}  // namespace game
