#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/math/big_int.h"
#include "ui/battle/raid/raid_dragons.h"

namespace game {

using RaidLevel2DragonAnimator = DragonAnimator;

// Draws the dragon that is in this room, which is no unit with a figure: it flies along the rings, where the
// battle has it. Also draws what heals it, and who can hurt it. When both dragons are beaten, they appear
// once more, larger than ever, and fall.
class RaidLevel2DraonEffect final : public StagePart, public tolvi::WorldSingleton<RaidLevel2DraonEffect> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    struct Heal {
        std::string text;
        float seconds = 0;
    };

    void SetState(int32_t color, int32_t state);
    void AddEliteEnemyEffect(int32_t smid) { guards_.insert(smid); }
    void RemoveEliteEnemy(int32_t smid) { guards_.erase(smid); }
    void SetStep(int32_t step);
    void AddHpEffect(const engine::BigInt& healed);
    void AddHpByBossSkill(const engine::BigInt& healed);
    engine::Vec3 Head() const;
    void Play(std::string_view address, float size) const;
    void PointOut(const StageFrame& frame) const;
    void DrawTokens(const StageFrame& frame) const;

    std::set<int32_t> guards_;  // units
    std::vector<Heal> heals_;
    int32_t dragon_ = -1;  // unit; -1 while there is none
    int figure_ = 0;
    bool is_black_ = false;
    engine::Vec3 place_, forward_;
    float flying_ = 0;  // seconds
};

}  // namespace game
