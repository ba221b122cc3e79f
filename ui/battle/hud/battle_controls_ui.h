#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// What a player can do in every battle that he fights alone, and how it goes.
class BattleControlsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void InitData();

    Widget<Text> wave_text, hp_text;
    Widget<Button> btn_exit_battle, btn_skip_battle;
    Widget<Button> btn_start_battle;
};

}  // namespace game
