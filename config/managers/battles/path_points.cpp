/*
 * Finds positions on a path by distance or by share of its length, taking the nearest stored index
 * without blending between points.
 */
#include "config/managers/battles/path_points.h"

#include <algorithm>

namespace game {

using engine::Fixed;
using engine::FixedVec3;

Fixed LengthOf(const PathPointConfig& path) {
    return Fixed(static_cast<int32_t>(path.points.size())) / Fixed(100);
}

FixedVec3 GetPosition(const PathPointConfig& path, Fixed dist) {
    if (path.points.empty()) return {};
    const int32_t last = static_cast<int32_t>(path.points.size()) - 1;
    // With 300 points the length is 3: distance 2.5 gives point 250, while 3 gives 300, which is
    // held at 299, the last.
    return path.points[static_cast<size_t>(std::clamp((dist * Fixed(100)).ToInt(), 0, last))];
}

FixedVec3 GetPositionByPercent(const PathPointConfig& path, Fixed percent) {
    return GetPosition(path, LengthOf(path) * std::clamp(percent, Fixed(0), Fixed(1)));
}

}  // namespace game
