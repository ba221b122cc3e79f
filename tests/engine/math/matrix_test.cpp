#include "engine/math/matrix.h"

#include "engine/math/frustum.h"
#include "engine/math/ray.h"
#include "tests/engine/math/near.h"

namespace engine {
namespace {

TEST(Matrix, PlacesObjects) {
    const Matrix parent = Matrix::Placement({10, 0, 0}, Quaternion::FromEuler({0, 90, 0}), {2, 2, 2});
    const Matrix child = Matrix::Placement({0, 0, 3}, {}, {1, 1, 1});
    ExpectNear(parent.Point({0, 0, 3}), {16, 0, 0});
    ExpectNear((parent * child).Point({}), {16, 0, 0});
    ExpectNear(parent.Direction({0, 0, 3}), {6, 0, 0});
}

TEST(Matrix, InverseUndoesPlacementAndPerspective) {
    const Matrix placement =
        Matrix::Placement({3, -2, 7}, Quaternion::FromEuler({20, 130, 300}), {2, 0.5F, -3});
    const Matrix picture = Matrix::Perspective(60, 1.5F, 0.3F, 100) * placement;
    for (const Vec3 point : {Vec3(1, 2, 3), Vec3(-4, 0, 9), Vec3(0.5F, -8, 2)}) {
        ExpectNear(placement.Inverse().Point(placement.Point(point)), point, 1e-4F);
        ExpectNear(picture.Inverse().Point(picture.Point(point)), point, 1e-2F);
    }
    EXPECT_EQ(Matrix::Placement({1, 2, 3}, {}, {0, 1, 1}).Inverse(), Matrix());
}

TEST(Matrix, ProjectsIntoThePicture) {
    const Matrix perspective = Matrix::Perspective(90, 2, 1, 101);
    ExpectNear(perspective.Point({2, 1, 1}), {1, 1, -1});
    ExpectNear(perspective.Point({-202, -101, 101}), {-1, -1, 1});
    const Matrix flat = Matrix::Orthographic({100, 200, 1280, 720}, -5, 5);
    ExpectNear(flat.Point({100, 200, -5}), {-1, -1, -1});
    ExpectNear(flat.Point({1380, 920, 5}), {1, 1, 1});
}

TEST(Frustum, HoldsWhatTheCameraSees) {
    const Matrix camera = Matrix::Placement({0, 10, 0}, Quaternion::FromEuler({90, 0, 0}), {1, 1, 1});
    const Frustum frustum = FrustumOf(Matrix::Perspective(90, 2, 1, 50) * camera.Inverse());
    const auto sees = [&frustum](Vec3 point) {
        return std::all_of(frustum.begin(), frustum.end(),
                           [point](const Plane& plane) { return plane.Height(point) >= 0; });
    };
    // It looks down from a height of 10; the picture is 40 wide and 20 high on the ground.
    EXPECT_TRUE(sees({0, 0, 0}));
    EXPECT_TRUE(sees({19.9F, 0, 9.9F}));
    EXPECT_FALSE(sees({20.1F, 0, 0}));
    EXPECT_FALSE(sees({0, 0, -10.1F}));
    EXPECT_FALSE(sees({0, 9.5F, 0}));
    EXPECT_FALSE(sees({0, 11, 0}));
    EXPECT_FALSE(sees({0, -41, 0}));
    for (const Plane& plane : frustum) EXPECT_NEAR(Length(plane.normal), 1, 1e-5F);
}

TEST(Ray, HitsBoxes) {
    const Bounds box{{0, 1, 0}, {2, 1, 3}};
    struct Case {
        Ray ray;
        std::optional<float> distance;
    };
    const Case cases[] = {
        {{{0, 5, 0}, {0, -1, 0}}, 3},
        {{{2, 5, 3}, {0, -1, 0}}, 3},  // along an edge
        {{{2.1F, 5, 0}, {0, -1, 0}}, std::nullopt},
        {{{0, 5, 0}, {0, 1, 0}}, std::nullopt},
        {{{0, 1, 0}, {1, 0, 0}}, 0},
        {{{-4, 1, -4}, {2, 0, 2}}, 1},
        {{{-4, 1, 2}, {1, 0, 1}}, std::nullopt},
    };
    for (const Case& c : cases) EXPECT_EQ(c.ray.Hit(box), c.distance) << testing::PrintToString(c.ray.origin);

    // A turned and stretched box: the ray is brought into its space, the distance stays one of the world.
    const Matrix to_box =
        Matrix::Placement({10, 0, 0}, Quaternion::FromEuler({0, 90, 0}), {2, 2, 2}).Inverse();
    const Ray ray{{10, 9, 5}, {0, -1, 0}};
    EXPECT_FALSE(ray.Hit(box).has_value());
    const Ray inside{to_box.Point({15, 9, 0}), to_box.Direction({0, -1, 0})};
    ASSERT_TRUE(inside.Hit(box).has_value());
    EXPECT_NEAR(*inside.Hit(box), 5, 1e-5F);
}

}  // namespace
}  // namespace engine
