#include "engine/math/matrix.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

void ExpectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-4f) {
    EXPECT_LE(Distance(actual, expected), tolerance)
        << actual.x << ' ' << actual.y << ' ' << actual.z << " is not " << expected.x << ' ' << expected.y
        << ' ' << expected.z;
}

TEST(Matrix, InverseUndoesPlacementAndPerspective) {
    const Matrix placement =
        Matrix::Placement({3, -2, 7}, Quaternion::FromEuler({20, 130, 300}), {2, 0.5f, -3});
    const Matrix view = Matrix::Perspective(60, 1.5f, 0.3f, 100) * placement;
    for (const Vec3 point : {Vec3(1, 2, 3), Vec3(-4, 0, 9), Vec3(0.5f, -8, 2)}) {
        ExpectNear(placement.Inverse().Point(placement.Point(point)), point);
        ExpectNear(view.Inverse().Point(view.Point(point)), point, 1e-2f);
    }
}

}  // namespace
}  // namespace engine
