#pragma once

#include "engine/math/vector.h"

// Directions and steps in the view of a battle.
namespace game::MathUtil {

// Goes towards `to`, and never beyond it.
engine::Vec3 MoveTowards(engine::Vec3 from, engine::Vec3 to, float distance);
// One of the directions at a right angle to this one.
engine::Vec3 OrthoNormalVectorFast(engine::Vec3 direction);

// The place on the ground, without its height.
inline engine::Vec2 GetVector2(engine::Vec3 place) {
    return {place.x, place.z};
}
inline float GetDistance(engine::Vec3 from, engine::Vec3 to) {
    return Length(GetVector2(to) - GetVector2(from));
}
inline engine::Vec2 GetDirection(engine::Vec3 from, engine::Vec3 to) {
    return GetVector2(to) - GetVector2(from);
}

}  // namespace game::MathUtil
