#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

class PlayerInGameVO;

// Base of what shows something of the own player: it draws him when it's shown, and whenever he has changed.
class OwnPlayerView : public BasicUIScreen {
  public:
    void OnShow() override;

  protected:
    virtual void Refresh(const PlayerInGameVO& me) = 0;

  private:
    void Draw();
};

}  // namespace game
