/*
 * Draws a small battle: 48 figures walk along a road past four towers that shoot at them.
 * TestWorld makes its meshes, walk texture and materials as members, and OnCreate places land,
 * towers and camera as scene objects. The figures are no objects: OnLateStep works out their
 * places from the clock, stores them in walkers_ and queues their drawing. Shoot and DrawBars read
 * walkers_, so it has to be filled before them. Movement follows from the total time, so no step
 * builds on the one before.
 */
#include "app/trials/test_world.h"

#include <array>
#include <cmath>
#include <numbers>

#include "engine/core/text.h"
#include "engine/math/half.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/render/world/mesh_renderer.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/main/camera_drag_perspective.h"

namespace game {

using engine::Camera;
using engine::Color;
using engine::Component;
using engine::Display;
using engine::Distance;
using engine::Hex;
using engine::Material;
using engine::Matrix;
using engine::Mesh;
using engine::MeshBuilder;
using engine::MeshRenderer;
using engine::PropertyIdOf;
using engine::Quaternion;
using engine::Rect;
using engine::SceneObject;
using engine::Texture;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr std::array quality_colors = {Hex(0x1bc9ff), Hex(0xff57ff), Hex(0xffcf54), Hex(0xff4b3e)};

// ---- a figure of boxes and its walk
enum Bone { Body, Head, LeftArm, RightArm, LeftLeg, RightLeg, BoneCount };
constexpr int frame_count = 24;
// A bone takes three texels, the upper three rows of its matrix. The fourth row is the same for
// all these placements and is left out.
constexpr int texels_a_frame = BoneCount * 3;

std::unique_ptr<Mesh> MakeFigure() {
    const Color skin = Hex(0xf2d7b8);
    const Color cloth = Hex(0xffffff);
    const Color dark = Hex(0x4a4f5c);
    MeshBuilder figure;
    figure.OnBone(Body).Paint(cloth).Box({{0, 0.85f, 0}, {0.24f, 0.3f, 0.14f}});
    figure.OnBone(Head).Paint(skin).Ball({0, 1.42f, 0}, 0.24f, 10);
    figure.Paint(cloth).Cylinder({0, 1.52f, 0}, 0.28f, 0.25f, 0.04f, 10);
    for (const auto& [arm, leg, side] :
         {std::tuple(LeftArm, LeftLeg, -1.0f), std::tuple(RightArm, RightLeg, 1.0f)}) {
        figure.OnBone(arm).Paint(skin).Box({{side * 0.32f, 0.85f, 0}, {0.07f, 0.27f, 0.08f}});
        figure.OnBone(leg).Paint(dark).Box({{side * 0.13f, 0.28f, 0}, {0.1f, 0.28f, 0.11f}});
    }
    return figure.Build();
}

// Turned about the x axis at this height, and lifted.
Matrix Swung(float degrees, float height, float lift) {
    const Matrix back = Matrix::Placement({0, -height, 0}, {}, {1, 1, 1});
    return Matrix::Placement({0, height + lift, 0}, Quaternion::AngleAxis(degrees, {1, 0, 0}), {1, 1, 1}) *
           back;
}

// One texture row per frame: six bones of three texels with four half floats, so 18 by 24 texels
// and 1728 numbers. The bones must stand in the order of the Bone enum, which MakeFigure uses to
// tag the parts. Each arm swings with the opposite leg. The lift is 0.06 as the legs pass (frame
// 0) and about 0 at full stride (frame 6, 38 degrees).
std::unique_ptr<Texture> BakeWalk() {
    std::vector<uint16_t> table;
    for (int frame = 0; frame < frame_count; ++frame) {
        const float angle = static_cast<float>(frame) / frame_count * 2 * std::numbers::pi_v<float>;
        const float swing = std::sin(angle) * 38;
        const float lift = std::abs(std::cos(angle)) * 0.06f;
        const std::array<Matrix, BoneCount> bones = {
            Swung(4, 0.6f, lift),      Swung(0, 0, lift),       Swung(swing, 1.1f, lift),
            Swung(-swing, 1.1f, lift), Swung(-swing, 0.56f, 0), Swung(swing, 0.56f, 0),
        };
        for (const Matrix& bone : bones) {
            for (size_t row = 0; row < 3; ++row) {
                for (size_t column = 0; column < 4; ++column)
                    table.push_back(engine::ToHalf(bone.m[column * 4 + row]));
            }
        }
    }
    return Texture::FromNumbers(
        texels_a_frame, frame_count,
        {reinterpret_cast<const uint8_t*>(table.data()), table.size() * sizeof(uint16_t)});
}

// ---- the road: corners on the ground, x and z
constexpr std::array<Vec2, 6> road = {{{-24, -6}, {-8, -6}, {-8, 5}, {7, 5}, {7, -4}, {24, -4}}};

struct Spot {
    Vec3 place;
    Vec3 forward;
};

// Takes off the length of each leg until the rest fits into one. A way of 30 loses 16 and 11, and
// the remaining 3 lead to (-5, 5) on the third leg. The last leg takes any remainder, so beyond
// the full 68 the line runs straight on. Two equal corners in a row would divide by zero.
Spot OnRoad(float way) {
    for (size_t i = 0; i + 1 < road.size(); ++i) {
        const float length = Distance(road[i], road[i + 1]);
        if (way <= length || i + 2 == road.size()) {
            const Vec2 direction = (road[i + 1] - road[i]) / length;
            const Vec2 at = road[i] + direction * way;
            return {{at.x, 0, at.y}, {direction.x, 0, direction.y}};
        }
        way -= length;
    }
    return {};
}

class TestWorld : public Component {
  public:
    void OnCreate() override {
        Component::OnCreate();
        // skin_ gets a bare pointer. walk_ owns the texture and is declared before skin_, so it is
        // destroyed after it.
        skin_.Set(PropertyIdOf("_GPUSkinning_TextureMatrix"), walk_.get());
        skin_.Set(PropertyIdOf("_GPUSkinning_TextureSize_NumPixelsPerFrame"),
                  engine::Vec4{texels_a_frame, frame_count, texels_a_frame, 0});
        range_.Set(PropertyIdOf("_Color"), Color{0, 0.59f, 1});
        range_.Set(PropertyIdOf("_FlowColor"), Color{0.35f, 0, 1});

        SceneObject& land = SceneObject::Make("land", Object());
        land.Add<MeshRenderer>(*land_, plain_);
        for (int i = 0; i < 4; ++i) {
            SceneObject& tower = SceneObject::Make(engine::Concat("tower ", i), Object());
            tower.SetPosition(towers[i]);
            MeshRenderer& renderer = tower.Add<MeshRenderer>(*tower_, plain_);
            // Set on the renderer's own material, because the land and all the towers are given
            // the same plain_.
            renderer.OwnMaterial().Set(PropertyIdOf("_Color"), quality_colors[i]);
        }
        SceneObject& eye = SceneObject::Make("eye", Object());
        eye.SetTag("MainCamera");
        eye.SetPosition({0, 21, -21});
        eye.SetForward({0, -1, 0.93f});
        Camera& camera = eye.Add<Camera>();
        camera.field_of_view = 38;
        camera.background = Hex(0x182b22);
        auto& pull = eye.Add<CameraDragPerspective>();
        pull.minX = -10;
        pull.maxX = 10;
        // The same height and depth as the eye's position above; change them together.
        pull.defY = 21;
        pull.defZ = -21;
        pull.dragSpeed = 1;
        Display::Current().AddOverlay(0, engine::Bind<&TestWorld::DrawBars>(this));
    }

    void OnLateStep() override {
        Component::OnLateStep();
        const auto time = static_cast<float>(engine::Runtime::Current().Clock().total);
        engine::DrawQueue& world = Display::Current().World();
        // Lays the square on the ground. It is the rightmost factor below, so it acts before the
        // scale, which then widens x and z.
        const Matrix flat = Matrix::Placement({}, Quaternion::AngleAxis(90, {1, 0, 0}), {1, 1, 1});
        for (size_t i = 0; i < walkers_.size(); ++i) {
            // Two units a second on a loop of 70. The figures are 1.35 apart and take up 63.45 of
            // it, so the last doesn't run into the first.
            const float way = std::fmod(time * 2 + static_cast<float>(i) * 1.35f, 70.0f);
            const Spot spot = OnRoad(way);
            // Three lanes: i % 3 shifts a figure by -1, 0 or 1 across its direction.
            const Vec3 place =
                spot.place + engine::Cross({0, 1, 0}, spot.forward) * (static_cast<float>(i % 3) - 1);
            walkers_[i] = place;
            engine::PropertySet& properties = properties_;
            // One walk cycle a second. 7 and 24 have no common factor, so the offsets spread the
            // figures over all the frames.
            const float frame =
                std::floor(std::fmod(time * 24 + static_cast<float>(i) * 7, float{frame_count}));
            properties.Set(PropertyIdOf("_GPUSkinning_FrameIndex_PixelSegmentation"),
                           engine::Vec4{frame, 0, 0, 0});
            properties.Set(PropertyIdOf("_Color"), quality_colors[i % 4]);
            world.Draw(*figure_, skin_, Matrix::Placement(place, Quaternion::Look(spot.forward), {1, 1, 1}),
                       properties);
            // Shadows at 0.03 and the ring at 0.06 lie above the road, whose highest piece is at
            // 0.019, so they don't share a plane with it.
            world.Draw(*square_, shadow_,
                       Matrix::Placement(place + Vec3(0, 0.03f, 0), {}, {1.1f, 1, 1.1f}) * flat);
        }
        world.Draw(*square_, range_,
                   Matrix::Placement(towers[1] + Vec3(0, 0.06f, 0), {}, {11, 1, 11}) * flat);
        Shoot(world, time);
    }

  private:
    static constexpr std::array<Vec3, 4> towers = {{{-14, 0, 1}, {-2, 0, -1}, {1.5f, 0, 9}, {14, 0, 1}}};

    // Each tower aims at somebody near.
    void Shoot(engine::DrawQueue& world, float time) {
        for (size_t i = 0; i < towers.size(); ++i) {
            // 2.6 is where MakeTower puts the ball on top, so the shots leave from there.
            const Vec3 from = towers[i] + Vec3(0, 2.6f, 0);
            const auto nearest = std::min_element(walkers_.begin(), walkers_.end(), [&](Vec3 a, Vec3 b) {
                return Distance(a, towers[i]) < Distance(b, towers[i]);
            });
            const Vec3 to = *nearest + Vec3(0, 1, 0);
            const Color& color = quality_colors[i];
            if (i == 1) {
                world.DrawLine(from, to, 0.5f, {.color = color, .glow = 1});
                world.DrawLine(from, to, 0.16f, {.color = {}, .glow = 1});
            } else {
                // A flight takes 0.625 seconds, and the sine lifts it by up to 1 halfway. The
                // target is found anew each step, so the ball follows it. For tower 2 after one
                // second, 1.6 + 0.6 = 2.2 gives a way of 0.2.
                const float way = std::fmod(time * 1.6f + static_cast<float>(i) * 0.3f, 1.0f);
                const Vec3 ball =
                    engine::Lerp(from, to, way) + Vec3(0, std::sin(way * std::numbers::pi_v<float>), 0);
                world.DrawSprite(ball, {1.6f, 1.6f}, {.color = color, .glow = 0.8f});
                world.DrawSprite(ball, {0.6f, 0.6f}, {.color = {}, .glow = 1});
            }
            world.DrawSprite(to, {1.4f, 1.4f}, {.color = color.WithAlpha(0.6f), .glow = 1});
        }
    }

    // Over the heads, where the camera sees them.
    void DrawBars(engine::Painter& painter) {
        const Camera* camera = Camera::Main();
        if (!camera) return;
        bars_.Clear();
        // A whole number of at least 1 keeps the edges sharp. A screen height of 1080 gives 1.5,
        // rounded to 2, and so a bar of 64 by 10.
        const float unit =
            std::max(1.0f, std::round(static_cast<float>(Display::Current().Screen().Height()) / 720));
        for (size_t i = 0; i < walkers_.size(); i += 2) {
            const Vec3 head = camera->ToScreen(walkers_[i] + Vec3(0, 2.1f, 0));
            const Rect bar = {std::round(head.x) - 16 * unit, std::round(head.y), 32 * unit, 5 * unit};
            // Made up from the index, as the figures have no life of their own. A remainder of 4
            // gives 0.52 and green, 5 gives 0.4 and red, and the lowest is 0.28.
            const float life = 1 - static_cast<float>(i % 7) * 0.12f;
            const Rect inside = bar.Grown(-unit);
            bars_.Box(bar, Hex(0x0b1320), 2 * unit);
            bars_.Box({inside.x, inside.y, std::round(inside.width * life), inside.height},
                      life > 0.5f ? Hex(0x4fbf7a) : Hex(0xe0524d), unit);
        }
        painter.Draw(bars_);
    }

    static std::unique_ptr<Mesh> MakeLand() {
        MeshBuilder land;
        land.Paint(Hex(0x4c7a52)).Ground({-40, -30, 80, 60});
        // Keeps rising through both passes, to about 0.014 for the dark edge and 0.019 for the
        // lighter road on top. Pieces overlap at the corners and would flicker at equal heights.
        float height = 0.01f;
        for (const auto& [color, width] : {std::pair(Hex(0x34553c), 2.0f), std::pair(Hex(0xb09a74), 1.7f)}) {
            land.Paint(color);
            for (size_t i = 0; i + 1 < road.size(); ++i, height += 0.001f)
                land.Ground(Piece(i).Grown(width), height);
        }
        // Scattered by remainders, so the trees stand in the same places on each run. Tree 5 has
        // 86.5 and 38.5, which wrap to 26.5 and 4.5 and give x -3.5 and z -8.5.
        for (int i = 0; i < 70; ++i) {
            const auto number = static_cast<float>(i);
            const Vec3 foot = {std::fmod(number * 17.3f, 60.0f) - 30, 0,
                               std::fmod(number * 7.7f, 34.0f) - 13};
            if (!IsFree(foot)) continue;
            land.Paint(Hex(0x6b4f35)).Cylinder(foot, 0.5f, 0.14f, 0.14f, 6);
            land.Paint(Hex(0x2f5d3d)).Cylinder(foot + Vec3(0, 0.4f, 0), 1.1f, 0.8f, 0, 9);
            land.Paint(Hex(0x38704a)).Cylinder(foot + Vec3(0, 1.1f, 0), 1.0f, 0.6f, 0, 9);
        }
        return land.Build();
    }

    // From one corner of the road to the next.
    static Rect Piece(size_t i) {
        const Vec2 a = road[i];
        const Vec2 b = road[i + 1];
        return engine::RectBetween({std::min(a.x, b.x), std::min(a.y, b.y)},
                                   {std::max(a.x, b.x), std::max(a.y, b.y)});
    }

    // The margin of 3 is wider than the 2 that MakeLand gives the road's edge, so trunks stand
    // clear of it.
    static bool IsFree(Vec3 place) {
        for (size_t i = 0; i + 1 < road.size(); ++i) {
            if (Piece(i).Grown(3).Contains({place.x, place.z})) return false;
        }
        return std::none_of(towers.begin(), towers.end(),
                            [&](Vec3 tower) { return Distance(tower, place) < 4; });
    }

    static std::unique_ptr<Mesh> MakeTower() {
        MeshBuilder tower;
        tower.Paint(Hex(0x6d7686)).Cylinder({0, 0, 0}, 0.3f, 1.25f, 1.15f, 16);
        tower.Paint(Hex(0x8d96a8)).Cylinder({0, 0.3f, 0}, 1.5f, 0.8f, 0.62f, 12);
        tower.Paint(Hex(0xa6aebd)).Cylinder({0, 1.8f, 0}, 0.35f, 0.8f, 0.95f, 12);
        tower.Paint(Hex(0xffffff)).Ball({0, 2.6f, 0}, 0.42f, 12);
        return tower.Build();
    }

    std::unique_ptr<Mesh> land_ = MakeLand();
    std::unique_ptr<Mesh> tower_ = MakeTower();
    std::unique_ptr<Mesh> figure_ = MakeFigure();
    std::unique_ptr<Mesh> square_ = MeshBuilder().Square().Build();
    std::unique_ptr<Texture> walk_ = BakeWalk();
    Material plain_;
    Material skin_{"Skinned"};
    Material shadow_{"Shadow"};
    Material range_{"Marker"};
    engine::PropertySet properties_;
    std::array<Vec3, 48> walkers_;
    engine::PaintList bars_;
};

}  // namespace

void BuildTestWorld(engine::Scene&) {
    SceneObject::Make("Test world").Add<TestWorld>();
}

}  // namespace game
