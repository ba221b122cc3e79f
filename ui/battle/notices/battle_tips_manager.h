#pragma once

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Makes lines of what the players of a battle do: what they buy, share, wish for and win. Other screens show
// them: they pass over the screen, stand in the chat, or above the player who says them.
class BattleTipsManager final : public StagePart, public tolvi::WorldSingleton<BattleTipsManager> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;

    // Whether the events come from frames that the battle catches up on. What they tell is only listed then.
    bool AreNewsOld() const { return are_news_old_; }

  private:
    bool are_news_old_ = false;
};

}  // namespace game
