#include "ui/battle/units/figure_shapes.h"

#include <algorithm>
#include <tuple>

#include "engine/math/matrix.h"
#include "ui/battle/units/gpu_skinning_animation.h"

namespace game {

using engine::Bounds;
using engine::Matrix;
using engine::Mesh;
using engine::MeshBuilder;
using engine::Quaternion;
using engine::Vec3;
using Body = FigureShape::Body;
using Head = FigureShape::Head;
using Weapon = FigureShape::Weapon;

namespace {

constexpr uint32_t iron = 0xb9c2cc, wood = 0x7a5636, gold = 0xf2c14e, dark = 0x3b3f4a, ink = 0x20242e;
constexpr float sides[] = {-1, 1};
constexpr Vec3 hand = {0.46f, 0.6f, 0.16f};

class Sculptor {
  public:
    explicit Sculptor(const FigureShape& shape) : shape_(shape) {}

    std::unique_ptr<Mesh> Full() {
        switch (shape_.body) {
            case Body::Tunic:
                AddLegs(0.11f, dark);
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.38f, 0}, 0.7f, 0.34f, 0.2f, 8);
                On(Bone::Body, shape_.gear).Cylinder({0, 0.6f, 0}, 0.08f, 0.31f, 0.29f, 8);
                AddArms(0.09f, shape_.cloth);
                AddHead({0, 1.38f, 0.02f}, 0.36f);
                break;
            case Body::Robe:
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.05f, 0}, 1.04f, 0.44f, 0.19f, 8);
                On(Bone::Body, shape_.gear).Cylinder({0, 0.03f, 0}, 0.13f, 0.46f, 0.42f, 8);
                mesh_.Cylinder({0, 0.64f, 0}, 0.08f, 0.32f, 0.3f, 8);
                AddArms(0.11f, shape_.cloth);
                AddHead({0, 1.38f, 0.02f}, 0.36f);
                break;
            case Body::Armour:
                AddLegs(0.13f, iron);
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.34f, 0}, 0.4f, 0.38f, 0.28f, 8);
                On(Bone::Body, iron).Cylinder({0, 0.66f, 0}, 0.42f, 0.3f, 0.27f, 8);
                On(Bone::Body, shape_.gear).Cylinder({0, 0.62f, 0}, 0.07f, 0.33f, 0.32f, 8);
                AddArms(0.11f, iron);
                for (const float side : sides) {
                    On(side < 0 ? Bone::LeftArm : Bone::RightArm, shape_.gear);
                    Egg({side * 0.36f, 1.03f, 0}, {0.17f, 0.13f, 0.17f}, 6);
                }
                AddHead({0, 1.4f, 0.02f}, 0.35f);
                break;
            case Body::Giant:
                AddLegs(0.17f, shape_.skin);
                On(Bone::Body, shape_.skin).Cylinder({0, 0.4f, 0}, 0.76f, 0.36f, 0.5f, 8);
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.32f, 0}, 0.32f, 0.44f, 0.41f, 8);
                AddArms(0.18f, shape_.skin);
                AddHead({0, 1.36f, 0.16f}, 0.31f);
                break;
            case Body::Rock:
                AddLegs(0.13f, shape_.cloth);
                On(Bone::Body, shape_.cloth);
                Egg({0, 0.72f, 0}, {0.44f, 0.42f, 0.4f}, 7);
                AddArms(0.11f, shape_.skin);
                AddHead({0, 1.24f, 0.08f}, 0.35f);
                break;
            case Body::Ghost:
                On(Bone::Body, shape_.cloth);
                Rod({0, 0.45f, 0}, {0, 1.1f, 0}, 0.3f, 0.26f, 8);
                Rod({0, 0.47f, 0}, {0.06f, 0.08f, -0.25f}, 0.3f, 0.03f, 8);
                AddArms(0.1f, shape_.cloth);
                AddHead({0, 1.38f, 0.04f}, 0.36f);
                break;
            case Body::Beast:
                AddPaws(0.08f);
                On(Bone::Body, shape_.cloth);
                Egg({0, 0.66f, -0.05f}, {0.29f, 0.28f, 0.58f}, 8);
                AddHead({0, 0.98f, 0.6f}, 0.31f);
                break;
            case Body::Crawler:
                AddEightLegs();
                On(Bone::Body, shape_.cloth);
                Egg({0, 0.5f, -0.32f}, {0.4f, 0.34f, 0.48f}, 8);
                On(Bone::Body, shape_.gear);
                Egg({0, 0.72f, -0.36f}, {0.16f, 0.16f, 0.26f}, 5);
                AddHead({0, 0.5f, 0.3f}, 0.28f);
                break;
            case Body::Flyer:
                On(Bone::Body, shape_.cloth);
                Egg({0, 0.98f, -0.05f}, {0.27f, 0.3f, 0.25f}, 7);
                for (const float side : sides) {
                    On(side < 0 ? Bone::LeftArm : Bone::RightArm, shape_.gear);
                    AddWing({side * 0.2f, 1.05f, -0.05f}, side, 1);
                }
                AddHead({0, 1.3f, 0.1f}, 0.29f);
                break;
            case Body::Nobody:
                break;
            case Body::Door:
                AddDoor();
                break;
            case Body::Burrow:
                AddBurrow();
                break;
            case Body::Spring:
                AddSpring();
                break;
            case Body::Ice:
                AddIce();
                break;
        }
        AddExtras();
        AddWeapon();
        return mesh_.Build();
    }

    // A figure of six boxes, for far away: its colours, headgear and weapon still tell who it is.
    std::unique_ptr<Mesh> Plain() {
        if (IsLow()) {
            AddPaws(0.08f);
            On(Bone::Body, shape_.cloth).Box({{0, 0.62f, -0.05f}, {0.24f, 0.23f, 0.52f}});
            On(Bone::Head, shape_.skin).Box({{0, 0.95f, 0.62f}, {0.22f, 0.2f, 0.24f}});
            return mesh_.Build();
        }
        const float wide = shape_.body == Body::Giant ? 0.42f : 0.29f;
        AddLegs(0.12f, shape_.body == Body::Robe ? shape_.cloth : dark);
        On(Bone::Body, shape_.cloth).Box({{0, 0.72f, 0}, {wide, 0.4f, wide * 0.8f}});
        On(Bone::Head, shape_.skin).Box({{0, 1.36f, 0.04f}, {0.29f, 0.25f, 0.27f}});
        if (shape_.head != Head::Bare) {
            On(Bone::Head, TopColor()).Box({{0, 1.62f, -0.04f}, {0.32f, 0.13f, 0.31f}});
        }
        if (shape_.weapon != Weapon::None) {
            On(Bone::Weapon, shape_.weapon == Weapon::Sword ? iron : wood)
                .Box({hand + Vec3(0, 0.35f, 0), {0.07f, 0.6f, 0.07f}});
        }
        return mesh_.Build();
    }

    std::unique_ptr<Mesh> Least() {
        const float wide = shape_.body == Body::Giant ? 0.44f : 0.3f;
        On(Bone::Body, shape_.cloth).Box({{0, 0.55f, 0}, {wide, 0.55f, wide * 0.8f}});
        On(Bone::Head, shape_.skin).Box({{0, 1.38f, 0}, {0.26f, 0.27f, 0.25f}});
        return mesh_.Build();
    }

  private:
    bool Has(FigureShape::Extra extra) const { return (shape_.extras & extra) != 0; }
    // The colour of what the figure has on its head.
    uint32_t TopColor() const {
        switch (shape_.head) {
            case Head::Helmet:
                return iron;
            case Head::Crown:
                return gold;
            case Head::Hair:
            case Head::LongHair:
            case Head::Horns:
                return shape_.hair;
            default:
                return shape_.gear;
        }
    }
    bool IsLow() const { return shape_.body == Body::Beast || shape_.body == Body::Crawler; }

    MeshBuilder& Paint(uint32_t color) { return mesh_.Paint(engine::Hex(color)); }
    MeshBuilder& On(Bone bone, uint32_t color) {
        mesh_.OnBone(static_cast<int>(bone));
        return Paint(color);
    }

    // ---- pieces, placed within `at_`

    static MeshBuilder Piece() { return MeshBuilder(MeshBuilder::Corners::Shared); }
    // A rod between two points, with a radius at each end; with an end of 0 it's a thorn.
    void Rod(Vec3 from, Vec3 to, float radius, float end, int corners = 5) {
        static const Quaternion forward = Quaternion::AngleAxis(90, {1, 0, 0});
        const Matrix lying = Matrix::Placement(from, Quaternion::Look(to - from) * forward, {1, 1, 1});
        mesh_.Add(Piece().Cylinder({}, Distance(from, to), radius, end, corners), at_ * lying);
    }
    void Egg(Vec3 middle, Vec3 radii, int corners) {
        mesh_.Add(Piece().Ball({}, 1, corners), at_ * Matrix::Placement(middle, {}, radii));
    }
    void Slab(Vec3 middle, Vec3 half, Vec3 degrees = {}) {
        mesh_.Add(Piece().Box({{}, half}),
                  at_ * Matrix::Placement(middle, Quaternion::FromEuler(degrees), {1, 1, 1}));
    }

    // ---- limbs

    void AddLegs(float thick, uint32_t color) {
        for (const float side : sides) {
            On(side < 0 ? Bone::LeftLeg : Bone::RightLeg, color)
                .Box({{side * 0.16f, 0.24f, 0.03f}, {thick, 0.24f, thick * 1.3f}});
        }
    }
    void AddArms(float thick, uint32_t color) {
        for (const float side : sides) {
            const Vec3 wrist = {side * hand.x, hand.y + 0.05f, hand.z};
            On(side < 0 ? Bone::LeftArm : Bone::RightArm, color);
            Rod({side * 0.29f, 1.04f, 0}, wrist, thick, thick * 1.1f, 5);
            Paint(shape_.skin);
            Slab(wrist, Vec3(1, 1, 1) * thick * 0.85f);
        }
    }
    void AddPaws(float thick) {
        for (const auto& [bone, x, z] :
             {std::tuple(Bone::LeftArm, -0.17f, 0.32f), std::tuple(Bone::RightArm, 0.17f, 0.32f),
              std::tuple(Bone::LeftLeg, -0.17f, -0.42f), std::tuple(Bone::RightLeg, 0.17f, -0.42f)}) {
            On(bone, shape_.skin).Box({{x, 0.32f, z}, {thick, 0.32f, thick}});  // into the belly
        }
    }
    void AddEightLegs() {
        for (const float side : sides) {
            for (int i = 0; i < 4; ++i) {
                const bool is_left = (side < 0) == (i % 2 == 0);
                On(is_left ? Bone::LeftLeg : Bone::RightLeg, shape_.hair);
                const float z = 0.3f - 0.2f * static_cast<float>(i);
                const Vec3 knee = {side * 0.62f, 0.78f, z * 1.5f};
                Rod({side * 0.18f, 0.45f, z}, knee, 0.06f, 0.05f, 4);
                Rod(knee, {side * 0.92f, 0, z * 2}, 0.05f, 0.02f, 4);
            }
        }
    }
    // Three feathers, or fingers with skin between them.
    void AddWing(Vec3 root, float side, float size) {
        for (int i = 0; i < 3; ++i) {
            const auto feather = static_cast<float>(i);
            const float length = (0.52f - 0.09f * feather) * size;
            const Matrix spread = Matrix::Placement(
                root, Quaternion::FromEuler({0, side * 14, side * (34 - 34 * feather)}), {1, 1, 1});
            mesh_.Add(Piece().Ball({}, 1, 6),
                      spread * Matrix::Placement({side * length, 0, 0}, {}, {length, 0.17f * size, 0.03f}));
        }
    }

    // ---- things

    // Stands open: somebody comes out of the light behind it.
    void AddDoor() {
        On(Bone::Body, shape_.cloth);
        for (const float side : sides) Slab({side * 0.62f, 0.76f, 0}, {0.15f, 0.76f, 0.17f});
        Slab({0, 1.62f, 0}, {0.88f, 0.13f, 0.22f});
        Slab({0, 1.79f, 0}, {0.5f, 0.08f, 0.18f});
        Slab({0, 0.04f, 0.15f}, {0.82f, 0.05f, 0.36f});
        Paint(shape_.skin);
        Slab({0, 0.78f, -0.08f}, {0.5f, 0.74f, 0.03f});
        for (const float side : sides) {
            const Vec3 open = {0, side * 52, 0};
            Paint(shape_.gear);
            Slab({side * 0.4f, 0.78f, 0.22f}, {0.24f, 0.7f, 0.04f}, open);
            Paint(dark);
            for (const float height : {0.42f, 1.14f}) {
                Slab({side * 0.4f, height, 0.22f}, {0.25f, 0.06f, 0.06f}, open);
            }
        }
    }
    void AddBurrow() {
        On(Bone::Body, shape_.cloth);
        Egg({0, 0, -0.2f}, {1.55f, 1.5f, 1.2f}, 9);
        Paint(shape_.skin);
        Egg({0, 0.45f, 0.62f}, {0.85f, 0.75f, 0.55f}, 9);
        Paint(shape_.gear);
        for (int i = 0; i < 7; ++i) {  // stones around the hole
            const Vec3 out =
                Quaternion::AngleAxis(static_cast<float>(i) * 36 - 108, {0, 0, 1}) * Vec3(0, 1, 0);
            Egg(Vec3(out.x * 0.95f, 0.45f + out.y * 0.85f, 0.8f), {0.26f, 0.24f, 0.26f}, 4);
        }
    }
    void AddSpring() {
        On(Bone::Body, shape_.cloth).Cylinder({0, 0, 0}, 0.6f, 1.25f, 1.1f, 9);
        On(Bone::Body, shape_.gear).Cylinder({0, 0.5f, 0}, 0.14f, 0.92f, 0.92f, 9);
        Paint(shape_.skin);
        Rod({0, 0.6f, 0}, {0, 1.75f, 0}, 0.26f, 0.16f, 6);
        for (int i = 0; i < 5; ++i) {
            const Vec3 out = Quaternion::AngleAxis(static_cast<float>(i) * 72, {0, 1, 0}) * Vec3(0, 0, 1);
            Rod(Vec3(0, 1.7f, 0), out * 0.45f + Vec3(0, 1.55f, 0), 0.15f, 0.12f, 4);
            Rod(out * 0.45f + Vec3(0, 1.55f, 0), out * 0.75f + Vec3(0, 0.65f, 0), 0.12f, 0.05f, 4);
        }
    }
    void AddIce() {
        for (int i = 0; i < 9; ++i) {
            const Vec3 out = Quaternion::AngleAxis(static_cast<float>(i) * 40, {0, 1, 0}) * Vec3(0, 0, 1);
            const bool is_tall = i % 2 == 0;
            On(Bone::Body, is_tall ? shape_.cloth : shape_.gear);
            Rod(out * 0.43f, out * 0.62f + Vec3(0, is_tall ? 0.73f : 0.43f, 0), 0.15f, 0, 5);
        }
    }

    // ---- the head: a ball of radius 1 that looks up a little, as it is seen from above

    void AddHead(Vec3 middle, float size) {
        On(Bone::Head, shape_.skin);
        at_ = Matrix::Placement(middle, Quaternion::FromEuler({IsLow() ? -8.0f : -20.0f, 0, 0}),
                                Vec3(1, 1, 1) * size);
        Egg({}, {1, 0.96f, 0.96f}, 10);
        AddFace();
        AddHeadgear();
        at_ = {};
    }

    void AddFace() {
        const float out = Has(FigureShape::Snout) ? 0.88f : 0.92f;
        for (const float side : sides) {
            if (Has(FigureShape::Ears)) {
                Paint(shape_.skin);
                Rod({side * 0.85f, 0, 0}, {side * 1.75f, 0.35f, -0.25f}, 0.24f, 0, 4);
            }
            Paint(ink);
            const float size = Has(FigureShape::Skull) ? 1.6f : 1;
            Slab({side * 0.36f, 0.02f, out}, Vec3(0.11f, 0.19f, 0.06f) * size);
        }
        if (Has(FigureShape::Snout)) {
            Paint(shape_.skin);
            Rod({0, -0.25f, 0.6f}, {0, -0.42f, 1.5f}, 0.45f, 0.26f, 6);
        }
        if (Has(FigureShape::Beard)) {
            Paint(shape_.hair);
            Rod({0, -0.42f, 0.62f}, {0, -1.55f, 0.85f}, 0.62f, 0.1f, 6);
        }
    }

    // Hair, or what covers it: over the back of the head, down to the forehead.
    void AddCap(uint32_t color, float size = 1.08f) {
        Paint(color);
        Egg({0, 0.2f, -0.2f}, Vec3(1, 1, 1) * size, 9);
    }

    void AddHeadgear() {
        switch (shape_.head) {
            case Head::Bare:
                break;
            case Head::Hair:
                AddCap(shape_.hair);
                break;
            case Head::LongHair:
                AddCap(shape_.hair);
                Rod({0, 0.1f, -0.6f}, {0, -1.7f, -0.75f}, 0.8f, 0.45f, 6);
                break;
            case Head::Band:
                AddCap(shape_.hair);
                Paint(shape_.gear).OnBone(static_cast<int>(Bone::Head));
                Rod({0, 0.38f, 0.02f}, {0, 0.58f, -0.04f}, 1.06f, 1.03f, 9);
                Rod({0.3f, 0.4f, -1.1f}, {0.6f, -0.5f, -1.6f}, 0.2f, 0.05f, 4);
                break;
            case Head::Wreath:
                AddCap(shape_.hair);
                Rod({0, 0.1f, -0.6f}, {0, -1.5f, -0.75f}, 0.8f, 0.4f, 6);
                Paint(shape_.gear);
                for (int i = 0; i < 7; ++i) {
                    const Vec3 out =
                        Quaternion::AngleAxis(static_cast<float>(i) * 360 / 7, {0, 1, 0}) * Vec3(0, 0, 1);
                    Egg(out * 0.98f + Vec3(0, 0.55f, -0.1f), {0.24f, 0.2f, 0.24f}, 4);
                }
                break;
            case Head::Crown:
                AddCap(Has(FigureShape::Skull) ? shape_.skin : shape_.hair);
                Paint(gold);
                Rod({0, 0.62f, -0.05f}, {0, 0.95f, -0.12f}, 0.92f, 0.98f, 8);
                for (int i = 0; i < 6; ++i) {
                    const Vec3 out =
                        Quaternion::AngleAxis(static_cast<float>(i) * 60, {0, 1, 0}) * Vec3(0, 0, 0.82f);
                    Rod(out + Vec3(0, 0.9f, -0.1f), out * 1.1f + Vec3(0, 1.45f, -0.1f), 0.2f, 0, 4);
                }
                break;
            case Head::Helmet:
                AddCap(shape_.body == Body::Armour && shape_.gear == gold ? gold : iron, 1.14f);
                for (const float side : sides) Slab({side * 0.92f, -0.25f, 0.25f}, {0.12f, 0.45f, 0.35f});
                Paint(shape_.gear);
                Slab({0, 1.25f, -0.3f}, {0.13f, 0.32f, 0.75f}, {-18, 0, 0});
                break;
            case Head::Hood:
                AddCap(shape_.gear, 1.2f);
                Rod({0, 0.5f, -0.7f}, {0, 0.7f, -2}, 0.85f, 0, 6);
                break;
            case Head::PointedHat:
                AddCap(shape_.hair, 1.04f);
                Paint(shape_.gear);
                Rod({0, 0.5f, -0.12f}, {0, 0.66f, -0.18f}, 1.6f, 1.45f, 10);
                Rod({0, 0.62f, -0.2f}, {0, 1.5f, -0.55f}, 0.95f, 0.5f, 8);
                Rod({0, 1.48f, -0.54f}, {0.2f, 2.3f, -1.3f}, 0.5f, 0, 8);
                Paint(gold);
                Rod({0, 0.66f, -0.2f}, {0, 0.86f, -0.28f}, 0.97f, 0.88f, 8);
                break;
            case Head::FeatherHat:
                AddCap(shape_.hair, 1.04f);
                Paint(shape_.gear);
                Rod({0, 0.52f, -0.12f}, {0, 0.66f, -0.18f}, 1.65f, 1.6f, 10);
                Rod({0, 0.6f, -0.18f}, {0, 1.15f, -0.35f}, 0.9f, 0.7f, 8);
                Paint(0xf4efe2);
                Rod({0.75f, 0.7f, 0}, {1.1f, 1.5f, -1.3f}, 0.2f, 0.06f, 4);
                break;
            case Head::Horns:
                AddCap(shape_.hair, 1.03f);
                Paint(Has(FigureShape::Wings) ? shape_.gear : 0xe8e0cc);
                for (const float side : sides) {
                    const Vec3 bend = {side * 1.35f, 0.85f, -0.1f};
                    Rod({side * 0.7f, 0.5f, -0.1f}, bend, 0.26f, 0.2f, 5);
                    Rod(bend, {side * 1.3f, 1.7f, 0.15f}, 0.2f, 0, 5);
                }
                break;
            case Head::Crest:
                Paint(shape_.gear);
                for (int i = 0; i < 3; ++i) {
                    const Vec3 out =
                        Quaternion::AngleAxis(10 - 42 * static_cast<float>(i), {1, 0, 0}) * Vec3(0, 1, 0);
                    Rod(out * 0.8f, out * 1.6f, 0.32f, 0, 4);
                }
                break;
        }
    }

    void AddExtras() {
        if (Has(FigureShape::Cape)) {
            On(Bone::Tail, shape_.gear);
            at_ = Matrix::Placement({0, 0, -0.2f}, Quaternion::FromEuler({10, 0, 0}), {1, 1, 0.3f});
            Rod({0, 0.2f, 0}, {0, 1.08f, 0}, 0.5f, 0.27f, 8);
            at_ = {};
        }
        if (Has(FigureShape::Wings)) {
            On(Bone::Tail, shape_.gear);
            const Vec3 back = IsLow() ? Vec3(0, 0.85f, -0.1f) : Vec3(0, 0.98f, -0.26f);
            for (const float side : sides) AddWing(back + Vec3(side * 0.1f, 0, 0), side, 1);
        }
        if (Has(FigureShape::Tail)) {
            On(Bone::Tail, shape_.body == Body::Crawler ? shape_.hair : shape_.skin);
            if (shape_.body == Body::Crawler) {  // with a sting above its head
                Rod({0, 0.6f, -0.7f}, {0, 1.2f, -0.85f}, 0.16f, 0.12f, 5);
                Rod({0, 1.18f, -0.85f}, {0, 1.55f, -0.4f}, 0.12f, 0.1f, 5);
                Paint(shape_.gear);
                Rod({0, 1.55f, -0.42f}, {0, 1.4f, 0.05f}, 0.14f, 0, 5);
            } else if (shape_.body == Body::Beast) {
                Rod({0, 0.78f, -0.5f}, {0, 0.95f, -1.1f}, 0.09f, 0.03f, 5);
            } else {
                Rod({0, 0.62f, -0.2f}, {0, 0.12f, -0.85f}, 0.16f, 0.02f, 5);
            }
        }
        if (Has(FigureShape::Shield)) {
            On(Bone::LeftArm, iron);
            Rod({-0.5f, 0.72f, 0.2f}, {-0.54f, 0.72f, 0.27f}, 0.36f, 0.35f, 8);
            Paint(shape_.gear);
            Rod({-0.53f, 0.72f, 0.25f}, {-0.57f, 0.72f, 0.33f}, 0.28f, 0.2f, 8);
        }
        if (Has(FigureShape::Rider)) {
            On(Bone::Body, shape_.gear);
            Rod({0, 0.85f, -0.15f}, {0, 1.3f, -0.12f}, 0.2f, 0.14f, 6);
            Paint(0x86b84a);
            Egg({0, 1.5f, -0.08f}, {0.21f, 0.2f, 0.2f}, 7);
            for (const float side : sides) {
                Rod({side * 0.15f, 1.5f, -0.08f}, {side * 0.42f, 1.6f, -0.14f}, 0.07f, 0, 4);
            }
            Paint(wood);
            Rod({0.26f, 0.9f, -0.2f}, {0.26f, 2, 0.25f}, 0.03f, 0.03f, 4);
        }
    }

    // Puts a shaft into the hand, and returns its upper end.
    Vec3 AddShaft(float below, float above, float thick = 0.04f) {
        On(Bone::Weapon, wood);
        const Vec3 top = hand + Vec3(0, above, 0);
        Rod(hand - Vec3(0, below, 0), top, thick, thick);
        return top;
    }

    void AddWeapon() {
        switch (shape_.weapon) {
            case Weapon::None:
                break;
            case Weapon::Spear: {
                const Vec3 top = AddShaft(0.55f, 1.2f);
                Paint(iron);
                Rod(top, top + Vec3(0, 0.42f, 0), 0.12f, 0, 4);
                break;
            }
            case Weapon::Sword:
                On(Bone::Weapon, gold);
                Slab(hand + Vec3(0, 0.1f, 0), {0.2f, 0.045f, 0.06f});
                Rod(hand - Vec3(0, 0.14f, 0), hand + Vec3(0, 0.1f, 0), 0.04f, 0.04f, 4);
                Paint(0xdfe8f0);
                Slab(hand + Vec3(0, 0.58f, 0), {0.1f, 0.45f, 0.03f});
                Rod(hand + Vec3(0, 1.02f, 0), hand + Vec3(0, 1.2f, 0), 0.1f, 0, 4);
                break;
            case Weapon::Axe: {
                const Vec3 top = AddShaft(0.45f, 1.0f);
                Paint(iron);
                Slab(top + Vec3(0.14f, -0.16f, 0), {0.12f, 0.14f, 0.03f});
                Slab(top + Vec3(0.3f, -0.16f, 0), {0.08f, 0.3f, 0.025f});
                Rod(top + Vec3(0, -0.16f, 0), top + Vec3(-0.26f, -0.16f, 0), 0.09f, 0, 4);
                break;
            }
            case Weapon::Hammer: {
                const Vec3 top = AddShaft(0.4f, 0.9f, 0.05f);
                Paint(iron);
                Slab(top, {0.34f, 0.17f, 0.17f});
                Paint(gold);
                Slab(top, {0.07f, 0.19f, 0.19f});
                break;
            }
            case Weapon::Staff: {
                const Vec3 top = AddShaft(0.55f, 1.05f);
                Paint(gold);
                Rod(top - Vec3(0, 0.05f, 0), top + Vec3(0, 0.12f, 0), 0.05f, 0.15f, 6);
                Paint(shape_.gear | 0x404040);
                Egg(top + Vec3(0, 0.26f, 0), {0.19f, 0.22f, 0.19f}, 6);
                break;
            }
            case Weapon::Bow: {
                On(Bone::Weapon, wood);
                const Vec3 grip = hand + Vec3(0, 0.1f, 0.16f);
                for (const float side : sides) {
                    const Vec3 bend = grip + Vec3(0, side * 0.42f, -0.1f);
                    const Vec3 tip = grip + Vec3(0, side * 0.72f, -0.36f);
                    Rod(grip, bend, 0.05f, 0.045f, 4);
                    Rod(bend, tip, 0.045f, 0.02f, 4);
                }
                Paint(0xf4efe2);
                Rod(grip + Vec3(0, -0.72f, -0.36f), grip + Vec3(0, 0.72f, -0.36f), 0.012f, 0.012f, 3);
                break;
            }
            case Weapon::Club:
                On(Bone::Weapon, wood);
                Rod(hand - Vec3(0, 0.2f, 0), hand + Vec3(0, 0.85f, 0), 0.06f, 0.18f, 6);
                break;
            case Weapon::Trident: {
                const Vec3 top = AddShaft(0.55f, 1.05f);
                Paint(iron);
                Slab(top, {0.2f, 0.035f, 0.035f});
                for (const float x : {-0.17f, 0.0f, 0.17f}) {
                    Rod(top + Vec3(x, 0, 0), top + Vec3(x, 0.42f, 0), 0.05f, 0, 4);
                }
                break;
            }
            case Weapon::Dagger:
                for (const float side : sides) {
                    const Vec3 grip = {side * hand.x, hand.y, hand.z};
                    On(side < 0 ? Bone::LeftArm : Bone::Weapon, wood);
                    Rod(grip - Vec3(0, 0.08f, 0), grip + Vec3(0, 0.08f, 0.04f), 0.05f, 0.05f, 4);
                    Paint(0xdfe8f0);
                    Rod(grip + Vec3(0, 0.08f, 0.04f), grip + Vec3(0, 0.58f, 0.3f), 0.08f, 0, 4);
                }
                break;
            case Weapon::Gun:
                On(Bone::Weapon, wood);
                Slab(hand + Vec3(0, 0.02f, -0.12f), {0.06f, 0.1f, 0.24f}, {14, 0, 0});
                Paint(dark);
                Rod(hand + Vec3(0, 0.08f, 0), hand + Vec3(0, 0.2f, 0.95f), 0.07f, 0.1f, 6);
                break;
        }
    }

    const FigureShape& shape_;
    Matrix at_;
    MeshBuilder mesh_{MeshBuilder::Corners::Shared};
};

}  // namespace

std::unique_ptr<Mesh> MakeFigure(const FigureShape& shape, FigureDetail detail) {
    Sculptor sculptor(shape);
    if (shape.body >= Body::Nobody) return sculptor.Full();  // there are never many of these
    switch (detail) {
        case FigureDetail::Full:
            return sculptor.Full();
        case FigureDetail::Plain:
            return sculptor.Plain();
        case FigureDetail::Least:
            break;
    }
    return sculptor.Least();
}

}  // namespace game
