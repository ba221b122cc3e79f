#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"
#include "ui/battle/stage_part.h"

namespace game {

// What flashes, bursts or glows somewhere on the field for a while.
struct PlayedEffect {
    std::string_view address;  // of its art; "empty": none
    engine::Vec3 place;
    float seconds = 1;
    std::optional<int32_t> follows = {};  // an enemy or a summon; it stays where that one was last seen
    float size = 1;
};

//     BattleEffects::Instance().Play({.address = "fx/hit/arrow.prefab", .place = place, .seconds = 0.5f});
class BattleEffects final : public StagePart, public tolvi::WorldSingleton<BattleEffects> {
  public:
    void Play(const PlayedEffect& effect);

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { playing_.clear(); }

  private:
    struct Playing {
        engine::Vec3 place;
        std::optional<int32_t> follows;
        engine::Color color;
        float size;
        float seconds;
        float played = 0;
    };
    // What the battle asks for.
    void PlayForTime(std::string_view address, engine::FixedVec3 place, engine::Fixed seconds);
    void PlayOnEnemy(std::string_view address, int32_t smid, engine::Fixed seconds);
    void PlaySummon(std::string_view address, engine::FixedVec3 place);
    void PlayBond(int32_t color, engine::FixedVec3 place);

    static void DrawBurst(const StageFrame& frame, const Playing& burst);

    std::vector<Playing> playing_;
};

}  // namespace game
