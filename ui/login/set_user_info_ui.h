#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

class SetUserInfoUI : public BasicUIScreen {
  public:
    void Open() {}
};

}  // namespace game
