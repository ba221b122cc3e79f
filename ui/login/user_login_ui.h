#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

class UserLoginUI : public BasicUIScreen {
  public:
    void OpenLogin() {}
    void OpenLoginSwitch() {}
    void OpenAntiLogin() {}
};

}  // namespace game
