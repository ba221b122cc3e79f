#pragma once

#include <cstdint>
#include <optional>

#include "base/singleton.h"
#include "engine/math/big_int.h"
#include "engine/math/vector.h"
#include "ui/battle/effects/unit_memory.h"
#include "ui/battle/stage_part.h"

namespace game {

struct Unit;

// The bars above those who were hit. They are no widgets: thousands of moving ones would lay out the canvas
// anew in each frame.
class HpBarLayer final : public StagePart, public tolvi::WorldSingleton<HpBarLayer> {
  public:
    static constexpr engine::Vec3 above_head = {0, 0.3f, 0};

    void Draw(const StageFrame& frame) override;
    void Clear() override { bars_.Clear(); }

  private:
    struct Health {
        engine::BigInt hp, total, shield, total_shield;
    };
    struct Bar {
        float left = 1;    // parts of the whole
        float shield = 0;  // behind it
        float lost = 1;    // the part that was there before the hit, and shrinks slowly
        bool is_shown = false;
        bool is_weak = false;
    };
    static std::optional<Health> HealthOf(const Unit& unit);
    static void Read(const Unit& unit, Bar& bar);
    static void DrawBar(const StageFrame& frame, const Unit& unit, Bar& bar);

    UnitMemory<Bar> bars_;
    uint32_t frame_ = 0;
};

}  // namespace game
