/*
 * Checks points on Bezier curves, an object that follows such a curve, and a path made of nodes.
 * MathBezier is called directly, while BezierPath needs frames to move its object. TSPath is
 * stepped by hand and falls back to a fixed position as long as it has no nodes.
 */
#include <gtest/gtest.h>

#include "base/bezier.h"
#include "base/ts_path.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace tolvi {
namespace {

using engine::Vec3;

TEST(MathBezier, WeighsAnyNumberOfPoints) {
    const std::vector<Vec3> line = {{10, 0, 0}, {20, 0, 0}};
    EXPECT_EQ(MathBezier::GetBezierPoint(0.25f, line), Vec3(12.5f, 0, 0));
    // Progress is not clamped: 10 + 1.5 * 10 = 25.
    EXPECT_EQ(MathBezier::GetBezierPoint(1.5f, line), Vec3(25, 0, 0));
    // The weights 0.25, 0.5 and 0.25 give x = 0.5 + 0.5 and y = 2 * 0.5.
    EXPECT_EQ(MathBezier::GetBezierPoint(0.5f, std::vector<Vec3>{{0, 0, 0}, {1, 2, 0}, {2, 0, 0}}),
              Vec3(1, 1, 0));
    EXPECT_EQ(MathBezier::GetBezierPoint(0.3f, std::vector<Vec3>{{7, 8, 9}}), Vec3(7, 8, 9));
    EXPECT_EQ(MathBezier::GetBezierPoint(0.3f, {}), Vec3());

    std::vector<Vec3> many;
    // 31 points need binomials up to 155117520, and 30! itself would not fit into 64 bits.
    for (int i = 0; i <= 30; ++i) many.emplace_back(i, 0, 0);
    EXPECT_NEAR(MathBezier::GetBezierPoint(0.5f, many).x, 15, 1e-3);
    EXPECT_EQ(MathBezier::GetBezierPoint(1, many), many.back());
}

TEST(BezierPath, ArrivesAndThenLeavesItsObjectAlone) {
    engine::Runtime runtime;
    engine::SceneObject& object = engine::SceneObject::Make("bullet");
    object.SetActive(false);
    auto& path = object.Add<BezierPath>();
    path.EndPos = {4, 0, 0};
    path.C2Pos = {4, 0, 0};
    path.PathTime = 2;
    // Activation comes after the fields are set, so the path starts with them.
    object.SetActive(true);
    runtime.Frame(1);
    EXPECT_EQ(object.LocalPosition(), Vec3(2, 0, 0));
    runtime.Frame(1.5);
    // 2.5 seconds are past PathTime, and the object stands on the end, not beyond it.
    EXPECT_EQ(object.LocalPosition(), Vec3(4, 0, 0));
    object.SetLocalPosition({9, 9, 9});
    runtime.Frame(1);
    EXPECT_EQ(object.LocalPosition(), Vec3(9, 9, 9));
}

TEST(TSPath, IsWalkedNodeByNode) {
    navmesh::TSPath path;
    path.pathFallbackPosition = {1, 2, 3};
    EXPECT_FALSE(path.MoveToNextNode());
    // The two-dimensional form takes x and z and drops y.
    EXPECT_EQ(path.currentV2(), (engine::FixedVec2{1, 3}));

    path.pathNodes = {{{4, 7, 9}, navmesh::PathNodeType::MoveWalk},
                      {{5, 7, 9}, navmesh::PathNodeType::MoveWalk}};
    EXPECT_EQ(path.currentV2(), (engine::FixedVec2{4, 9}));
    EXPECT_TRUE(path.MoveToNextNode());
    // The last node stays current when there is no next one.
    EXPECT_FALSE(path.MoveToNextNode());
    EXPECT_EQ(path.currentNode().position.x, 5);
    path.pathNodes.back().position.y = engine::Fixed::Of("-7.25");
    EXPECT_EQ(path.currentNode().ToText(), "type MoveWalkpos x5pos y -7.25pos z9");

    EXPECT_FALSE(path.valid());
    path.pathType = navmesh::PathResultType::Valid;
    // A Valid type alone is not enough: owner_smid has to be set as well.
    EXPECT_FALSE(path.valid());
    path.owner_smid = 3;
    EXPECT_TRUE(path.valid());
}

}  // namespace
}  // namespace tolvi
