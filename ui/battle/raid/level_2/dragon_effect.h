#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/singleton.h"
#include "engine/math/big_int.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

using RaidLevel2DragonAnimator = DragonAnimator;

// What is seen of the two dragons: the one that is in this room, what heals it, and who can hurt it.
class RaidLevel2DraonEffect final : public StagePart, public tolvi::WorldSingleton<RaidLevel2DraonEffect> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    struct Heal {
        std::string text;
        float seconds = 0;
    };

    void SetState(int32_t color, int32_t state);
    void AddEliteEnemyEffect(int32_t smid) { guards_.push_back(smid); }
    void RemoveEliteEnemy(int32_t smid) { std::erase(guards_, smid); }
    void AddHpEffect(const engine::BigInt& healed);
    void AddHpByBossSkill(const engine::BigInt& healed);
    void DrawTokens(const StageFrame& frame) const;

    std::vector<int32_t> guards_;  // units
    std::vector<Heal> heals_;
    size_t dragon_ = 0;  // place of the one that is here
};

}  // namespace game
