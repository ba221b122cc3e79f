#pragma once

#include <cstdint>
#include <map>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Orbs over the places of the players: what they buy against the dragons flies from there.
class DragonEffect final : public StagePart, public tolvi::WorldSingleton<DragonEffect> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;

    // The dragon that this player aims at: the first one for the first two seats.
    static size_t DragonOf(int32_t session_id);

  private:
    void CreateBall(bool is_shown);
    void BallAttack(int32_t session_id, int32_t debuff);

    std::map<int32_t, engine::Vec3> balls_;  // by session id
    float seconds_ = 0;
};

}  // namespace game
