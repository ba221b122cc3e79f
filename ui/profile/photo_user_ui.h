#pragma once

#include "ui/profile/profile_page.h"

namespace game {

// The wall of photos, which is still to come.
class PhotoUserUI : public ProfilePage {
  public:
    void ListFields(engine::FieldList&) override {}

  protected:
    void Ask() override {}
};

}  // namespace game
