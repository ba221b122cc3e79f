#pragma once

#include "ui/main/limit_tips_ui.h"
#include "ui/players/player_icon_item.h"

namespace game {

// The number by which support knows the player, and what he can still earn this week.
class UserInformationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();

    Widget<PlayerIconItem> player_icon;
    Widget<Text> player_name, player_level, vip_level, session_id_text;
    Widget<TipsButtonUI> gold_limit, exp_limit;
    Widget<Button> close_button;
};

}  // namespace game
