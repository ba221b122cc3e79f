#include "ui/battle/hud/battle_board.h"

#include <algorithm>

#include "engine/ui/pointer.h"

namespace game {

bool BoardPoint::IsOn(const engine::Ref<engine::SceneObject>& other) const {
    return widget && other && widget->IsBelow(*other);
}

BoardPoint BattleBoard::At(engine::Vec2 pixel) {
    const std::vector<engine::SceneObject*> hits = engine::Pointer::HitsAt(pixel);
    if (!hits.empty()) return {.widget = hits.front()};
    const BattleField& field = BattleField::Instance();
    BoardPoint point{.ground = field.Ground(pixel)};
    if (!point.ground) return point;
    float nearest = BattleField::pad_radius;
    for (const BattleField::Pad& pad : field.Pads()) {
        const float distance = Distance(pad.place, *point.ground);
        if (distance >= nearest) continue;
        nearest = distance;
        point.pad = &pad;
    }
    return point;
}

}  // namespace game
