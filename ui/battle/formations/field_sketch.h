#pragma once

#include <vector>

#include "engine/ui/graphic.h"
#include "ui/battle/field/battle_field.h"

namespace game {

// A field from above, small: where its ways lead.
class FieldSketch final : public engine::Graphic {
  public:
    // Fits the picture so that all pads are on it.
    void Show(std::vector<BattleField::Pad> pads, std::vector<BattleField::Way> ways);
    // Where a place of the field lies on the sketch, in points from its upper left corner.
    engine::Vec2 PlaceOf(engine::Vec3 place) const;
    const std::vector<BattleField::Pad>& Pads() const { return pads_; }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::vector<BattleField::Pad> pads_;
    std::vector<BattleField::Way> ways_;
    engine::Vec2 middle_;  // from right to left and from front to back, in metres
    float scale_ = 1;      // points a metre
};

}  // namespace game
