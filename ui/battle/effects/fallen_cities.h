#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/stage_part.h"

namespace game {

// Where the player's monsters attack cities, the crystals above their gates break with them.
class FallenCities final : public StagePart, public tolvi::WorldSingleton<FallenCities> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;

  private:
    void Break(int32_t city) const;
    int32_t CityOf(const BattleField::Gate& castle) const;

    int32_t level_ = 0;
    int32_t standing_ = 0;  // cities; the last one falls first
};

}  // namespace game
