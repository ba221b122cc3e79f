#pragma once

#include "app/handlers/listener.h"
#include "engine/scene/component.h"

namespace game {

// The music of a battle: that of its level, and a tense one while there are too many enemies and for a minute
// after that. Where two sides fight, it presses on as soon as the own crystal is nearly broken.
class BattleMusic final : public engine::Component, private Listener {
  public:
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

  private:
    void HpChange();
    static bool IsCrowded();

    bool is_tense_ = false;
    bool is_final_ = false;  // the music doesn't change any more
    double calms_at_ = 0;    // seconds of the runtime
};

}  // namespace game
