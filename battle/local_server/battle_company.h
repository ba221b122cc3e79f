#pragma once

#include "net/messages/battle_records.h"

namespace game {

// Others who fight beside a battle on this machine, on the thread that makes its frames.
class BattleCompany {
  public:
    virtual ~BattleCompany() = default;

    // Before the next frame: whatever takes time.
    virtual void Play() = 0;
    // What the player does in this frame; and what the others have done that his battle has to know.
    virtual void Exchange(D2D_SyncFrameAction& frame) = 0;
};

}  // namespace game
