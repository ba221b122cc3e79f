#pragma once

#include "ui/profile/profile_page.h"

namespace game {

// The battles that the player has fought, which are still to come.
class GameUserRecordPageUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList&) override {}

  protected:
    void Ask() override {}
};

}  // namespace game
