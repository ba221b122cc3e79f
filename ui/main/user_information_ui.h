#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// By which support knows the player.
class UserInformationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    Widget<Text> player_name, session_id_text;
    Widget<Button> close_button;
};

}  // namespace game
