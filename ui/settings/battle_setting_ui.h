#pragma once

#include <array>
#include <cstdint>

#include "ui/base/message_dialogs.h"
#include "ui/settings/option_row.h"

namespace game::EVENT_DEFINE {

EVENT(BATTLE_SETTING_OPEN, bool)  // else closed

}  // namespace game::EVENT_DEFINE

namespace game {

// What can be changed in the middle of a battle, and the way out of it.
class BattleSettingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // Where players have begun together nobody leaves in the first five waves.
    void Open(int32_t current_wave);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Text> gve_level_text;  // what is fought here
    std::array<Widget<OptionRow>, 4> options;
    Widget<Button> btn_quit_game;
    Widget<Text> quit_note_text;  // why he can't leave yet
    Widget<MainConfirmUI> quitGameUI;

  private:
    void ShowLevel() const;
    void ShowWayOut(int32_t current_wave);
    void QuitGame();
    void ConfrimQuit();
};
using QuitGameUI = MainConfirmUI;

}  // namespace game
