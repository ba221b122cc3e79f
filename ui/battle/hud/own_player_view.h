#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

class PlayerInGameVO;

// Base of a view of the own player: Refresh is called when the view is shown, and whenever the player's data
// has changed.
class OwnPlayerView : public BasicUIScreen {
  public:
    void OnShow() override;

  protected:
    virtual void Refresh(const PlayerInGameVO& me) = 0;

  private:
    void Draw();
};

}  // namespace game
