#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/table_row.h"
#include "engine/math/fixed_vector.h"
#include "ui/battle/stage_part.h"

namespace game {

struct BulletConfigVO;

// Something that flies over the field: a shot, a drop, a soul.
struct Flight {
    enum class Curve : uint8_t { Straight, Arc, Beam };  // a beam is there at once, from end to end

    engine::Vec3 from;
    engine::Vec3 to;
    std::optional<int32_t> follows = {};  // an enemy or a summon: it ends where that one is then
    Curve curve = Curve::Straight;
    float seconds = 0.3f;
    engine::Color color = {};
    float size = 1;
    std::function<void(engine::Vec3 end)> arrived = {};
};

class Flights final : public StagePart, public tolvi::WorldSingleton<Flights> {
  public:
    void Launch(Flight flight) { flying_.push_back({std::move(flight)}); }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { flying_.clear(); }

  private:
    struct Flying {
        Flight flight;
        float flown = 0;  // seconds
    };
    void Shoot(bool is_hero_make, engine::FixedVec3 from, engine::FixedVec3 to,
               TableRow<BulletConfigVO> bullet, int32_t source, int32_t target);
    static void DrawOne(const StageFrame& frame, const Flying& flying);

    std::vector<Flying> flying_;
};

}  // namespace game
