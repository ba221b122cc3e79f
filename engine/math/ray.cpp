#include "engine/math/ray.h"

#include <limits>
#include <utility>

namespace engine {

std::optional<float> Ray::Hit(const Bounds& box) const {
    float enter = 0;
    float leave = std::numeric_limits<float>::infinity();
    for (float Vec3::*axis : {&Vec3::x, &Vec3::y, &Vec3::z}) {
        const float low = box.Min().*axis - origin.*axis;
        const float high = box.Max().*axis - origin.*axis;
        const float speed = direction.*axis;
        if (speed == 0) {
            if (low > 0 || high < 0) return std::nullopt;
            continue;
        }
        enter = std::max(enter, std::min(low / speed, high / speed));
        leave = std::min(leave, std::max(low / speed, high / speed));
    }
    return enter <= leave ? std::optional(enter) : std::nullopt;
}

}  // namespace engine
