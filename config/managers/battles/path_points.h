#pragma once

#include "config/records/maps.h"
#include "engine/math/fixed_vector.h"

namespace game {

// A hundred points make a unit of length.
engine::Fixed LengthOf(const PathPointConfig& path);
// The point at this distance from the start, or the last one. The zero vector for a path without points.
engine::FixedVec3 GetPosition(const PathPointConfig& path, engine::Fixed dist);
// From 0 at the start to 1 at the end.
engine::FixedVec3 GetPositionByPercent(const PathPointConfig& path, engine::Fixed percent);

}  // namespace game
