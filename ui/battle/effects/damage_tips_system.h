#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "battle/combat/attack/damage_tips.h"
#include "ui/battle/stage_part.h"

namespace game {

// The numbers that rise from those who are hit.
class DamageTipsSystem final : public StagePart, public tolvi::WorldSingleton<DamageTipsSystem> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { tips_.clear(); }

  private:
    struct Tip {
        engine::Vec3 place;
        std::string text;
        bool is_critical;
        float shown = 0;  // seconds
    };
    void Add(DamageTips hit);

    std::vector<Tip> tips_;
};

}  // namespace game
