#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Asks whether the player really wants to leave the game.
class QuitPopUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Open();
    void Close();
    void Quit();

    Widget<Button> closeBtn, quitBtn, stayBtn;
    Widget<SceneObject> tr_skeleton;  // of the hero who would be sorry
};

}  // namespace game
