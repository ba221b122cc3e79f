#include "engine/math/matrix.h"

#include <numbers>

namespace engine {

Matrix Matrix::Placement(Vec3 position, const Quaternion& rotation, Vec3 scale) {
    const Vec3 right = rotation * Vec3(scale.x, 0, 0);
    const Vec3 up = rotation * Vec3(0, scale.y, 0);
    const Vec3 forward = rotation * Vec3(0, 0, scale.z);
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, forward.x, forward.y, forward.z, 0,
             position.x, position.y, position.z, 1}};
}

Matrix Matrix::Perspective(float vertical_degrees, float aspect, float near, float far) {
    const float height = 1 / std::tan(vertical_degrees * std::numbers::pi_v<float> / 360);
    const float depth = far - near;
    return {{height / aspect, 0, 0, 0, 0, height, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0,
             -2 * far * near / depth, 0}};
}

Matrix Matrix::Orthographic(Rect area, float near, float far) {
    const Vec2 center = area.Center();
    const float depth = far - near;
    return {{2 / area.width, 0, 0, 0, 0, 2 / area.height, 0, 0, 0, 0, 2 / depth, 0,
             -2 * center.x / area.width, -2 * center.y / area.height, -(far + near) / depth, 1}};
}

Matrix Matrix::operator*(const Matrix& other) const {
    Matrix result;
    for (size_t column = 0; column < 16; column += 4) {
        for (size_t row = 0; row < 4; ++row) {
            float sum = 0;
            for (size_t i = 0; i < 4; ++i) sum += m[i * 4 + row] * other.m[column + i];
            result.m[column + row] = sum;
        }
    }
    return result;
}

Vec3 Matrix::Point(Vec3 p) const {
    const Vec3 moved = Direction(p) + Vec3(m[12], m[13], m[14]);
    const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    return w == 1 ? moved : moved / w;
}

Vec3 Matrix::Direction(Vec3 d) const {
    return Vec3(m[0], m[1], m[2]) * d.x + Vec3(m[4], m[5], m[6]) * d.y + Vec3(m[8], m[9], m[10]) * d.z;
}

Matrix Matrix::Inverse() const {
    // Cofactors from the 2x2 determinants of the upper and the lower pair of rows.
    const auto& a = m;
    const auto minor = [&a](size_t i, size_t j, size_t row) {
        return a[i * 4 + row] * a[j * 4 + row + 1] - a[j * 4 + row] * a[i * 4 + row + 1];
    };
    const float s01 = minor(0, 1, 0), s02 = minor(0, 2, 0), s03 = minor(0, 3, 0);
    const float s12 = minor(1, 2, 0), s13 = minor(1, 3, 0), s23 = minor(2, 3, 0);
    const float c01 = minor(0, 1, 2), c02 = minor(0, 2, 2), c03 = minor(0, 3, 2);
    const float c12 = minor(1, 2, 2), c13 = minor(1, 3, 2), c23 = minor(2, 3, 2);
    const float determinant = s01 * c23 - s02 * c13 + s03 * c12 + s12 * c03 - s13 * c02 + s23 * c01;
    if (determinant == 0) return {};
    Matrix result{{a[5] * c23 - a[9] * c13 + a[13] * c12, -a[1] * c23 + a[9] * c03 - a[13] * c02,
                   a[1] * c13 - a[5] * c03 + a[13] * c01, -a[1] * c12 + a[5] * c02 - a[9] * c01,
                   -a[4] * c23 + a[8] * c13 - a[12] * c12, a[0] * c23 - a[8] * c03 + a[12] * c02,
                   -a[0] * c13 + a[4] * c03 - a[12] * c01, a[0] * c12 - a[4] * c02 + a[8] * c01,
                   a[7] * s23 - a[11] * s13 + a[15] * s12, -a[3] * s23 + a[11] * s03 - a[15] * s02,
                   a[3] * s13 - a[7] * s03 + a[15] * s01, -a[3] * s12 + a[7] * s02 - a[11] * s01,
                   -a[6] * s23 + a[10] * s13 - a[14] * s12, a[2] * s23 - a[10] * s03 + a[14] * s02,
                   -a[2] * s13 + a[6] * s03 - a[14] * s01, a[2] * s12 - a[6] * s02 + a[10] * s01}};
    for (float& value : result.m) value /= determinant;
    return result;
}

}  // namespace engine
