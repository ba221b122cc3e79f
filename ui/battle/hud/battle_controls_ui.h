#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The buttons of every battle that a player fights alone. What there is to see of it, the hud shows.
class BattleControlsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void InitData();

    Widget<Button> btn_exit_battle, btn_skip_battle;
    Widget<Button> btn_start_battle;
};

}  // namespace game
