#pragma once

#include <cstdint>
#include <string>

#include "ui/settings/option_window.h"

namespace game {

// The settings that can be changed during a battle, and the button to leave it.
class BattleSettingUI : public OptionWindow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    OptionPlace Place() const override { return OptionPlace::Battle; }
    // In battles side by side nobody can leave during the first five waves.
    void Open(int32_t current_wave);
    // Chapter and name of the battle's level.
    static std::string LevelName();

    Widget<Text> gve_level_text;  // name of the level
    Widget<Button> btn_quit_game;
    Widget<Text> quit_note_text;  // why he can't leave yet
    Widget<MainConfirmUI> quitGameUI;

  private:
    void ShowWayOut(int32_t current_wave);
    void QuitGame();
    void ConfrimQuit();
};
using QuitGameUI = MainConfirmUI;

}  // namespace game
