#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The red packets of the guild. Still to come.
class GuildRedPackUI : public BasicUIScreen {
  public:
    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
};

// One that has just been sent lies in front of everything.
struct GuildRedPackPop {
    static void Open() {}
};

}  // namespace game
