#pragma once

#include "ui/profile/game_user_record_page_ui.h"

namespace game {

// The second page: how a player fights.
class GameUserUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<GameUserRecordPageUI> recordPageUI;
    Widget<Button> info_button, honor_button, record_button;  // the tabs of its parts

  protected:
    void Ask() override { recordPageUI->Open(session_id); }
};

}  // namespace game
