#pragma once

#include "ui/main/limit_tips_ui.h"

namespace game {

// By which support knows the player; and what he can still earn this week.
class UserInformationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    Widget<Text> player_name, session_id_text;
    Widget<TipsButtonUI> gold_limit, exp_limit;
    Widget<Button> close_button;
};

}  // namespace game
