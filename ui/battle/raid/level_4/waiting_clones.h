#pragma once

#include <cstdint>
#include <set>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Clones of the king that are still to come: shadows in the gates of their players.
class WaitingClones final : public StagePart, public tolvi::WorldSingleton<WaitingClones> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { players_.clear(); }

  private:
    void UpdateCloneBoss(int32_t session_id, bool is_to_come);

    std::set<int32_t> players_;  // session ids of any room
    float seconds_ = 0;
};

}  // namespace game
