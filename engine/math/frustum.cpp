#include "engine/math/frustum.h"

namespace engine {

Frustum FrustumOf(const Matrix& world_to_picture) {
    const auto& m = world_to_picture.m;
    Frustum frustum;
    for (size_t i = 0; i < frustum.size(); ++i) {
        // The picture ends where x, y or z reaches w or minus w.
        const size_t row = i / 2;
        const float sign = i % 2 ? -1 : 1;
        const Vec3 normal{m[3] + sign * m[row], m[7] + sign * m[4 + row], m[11] + sign * m[8 + row]};
        const float length = Length(normal);
        frustum[i] = {normal / length, (m[15] + sign * m[12 + row]) / length};
    }
    return frustum;
}

}  // namespace engine
