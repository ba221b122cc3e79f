#pragma once

#include <cstdint>
#include <vector>

#include "battle/raid/level_3/compass.h"
#include "engine/ui/graphic.h"

namespace game {

// The compass from above: what each sector is worth, the winning arc, and the pointer, which runs to its
// place.
class CompassWheel final : public engine::Graphic {
  public:
    static constexpr int32_t none = -1;

    void SetMultiples(const std::vector<int32_t>& multiples);
    void Show(const CompassArc& arc, int32_t pointer);  // degrees, or none

    void OnStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<int32_t> multiples_;
    CompassArc arc_;
    int32_t pointer_ = none;
    float shown_ = 0;  // degrees
};

}  // namespace game
