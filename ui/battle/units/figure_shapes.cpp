#include "ui/battle/units/figure_shapes.h"

#include <algorithm>
#include <array>

#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "ui/battle/units/figure_motion.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Mesh;
using engine::MeshBuilder;
using engine::Vec3;
using Body = FigureShape::Body;
using Head = FigureShape::Head;
using Weapon = FigureShape::Weapon;

namespace {

constexpr Color iron = Hex(0xb9c2cc);
constexpr Color wood = Hex(0x7a5636);
constexpr Color dark = Hex(0x3b3f4a);

struct NamedShape {
    std::string_view word;
    FigureShape shape;
};
// The first word that is found in the key counts.
constexpr NamedShape named_shapes[] = {
    {"moss", {Body::Rock, Head::Ears, Weapon::Club, Hex(0x8c7f6e), Hex(0xb5cf5f), Hex(0x55803c), 1.5f}},
    {"colossus", {Body::Giant, Head::Horns, Weapon::Club, Hex(0x6f7887), Hex(0x8d97a6), Hex(0xcfd6dd), 1.5f}},
    {"goblin", {Body::Man, Head::Ears, Weapon::Spear, Hex(0x8a5a36), Hex(0x86b84a), Hex(0x6a4028), 1.5f}},
    {"wolf", {Body::Beast, Head::Ears, Weapon::None, Hex(0x7d7f88), Hex(0x9a9ca6), dark, 1.4f}},
    {"rat", {Body::Beast, Head::Ears, Weapon::None, Hex(0x8b7360), Hex(0xb89a84), Hex(0xd99a94), 1}},
    {"boar", {Body::Beast, Head::Horns, Weapon::None, Hex(0x6b4a38), Hex(0x86604a), Hex(0xeae2cc), 1.5f}},
    {"spider", {Body::Beast, Head::Bare, Weapon::None, dark, Hex(0x5b4a6b), dark, 1.2f}},
    {"scorpion", {Body::Beast, Head::Horns, Weapon::None, Hex(0x4d7f96), Hex(0x79b4c9), dark, 1.2f}},
    {"bat", {Body::Ghost, Head::Ears, Weapon::None, Hex(0x9a3b3b), Hex(0xc65a4e), Hex(0x6b2430), 1.2f, true}},
    {"skeleton", {Body::Man, Head::Bare, Weapon::Sword, Hex(0xcfcab8), Hex(0xece7d6), dark, 1.7f}},
    {"ghost", {Body::Ghost, Head::Hood, Weapon::None, Hex(0x9fc6d8), Hex(0xd5eef5), Hex(0x7fa9c0), 1.7f}},
    {"ghoul", {Body::Man, Head::Bare, Weapon::None, Hex(0x6d6a5a), Hex(0xa3b08c), dark, 1.6f}},
    {"orc", {Body::Man, Head::Horns, Weapon::Axe, Hex(0x5a4a3c), Hex(0x6f9a52), dark, 1.8f}},
    {"troll", {Body::Giant, Head::Hair, Weapon::Club, Hex(0x5f6f66), Hex(0x7f9a86), Hex(0x39463f), 2}},
    {"yeti", {Body::Giant, Head::Horns, Weapon::None, Hex(0xdfe9ef), Hex(0x9fbfd4), Hex(0x6f8699), 2}},
    {"warlord",
     {Body::Giant, Head::Crown, Weapon::Axe, Hex(0x8a2f2f), Hex(0x7a9a56), Hex(0xe0b04a), 2, true}},
};

// Whoever has no row still looks like nobody else.
FigureShape ShapeFromNumber(std::string_view key) {
    uint32_t number = engine::StableHash(key);
    const auto pick = [&](const auto& choices) {
        number = number * 1664525 + 1013904223;
        return choices[(number >> 16) % choices.size()];
    };
    constexpr std::array heads = {Head::Hair, Head::Helmet, Head::PointedHat, Head::Hood, Head::Crown};
    constexpr std::array weapons = {Weapon::Spear, Weapon::Sword, Weapon::Axe, Weapon::Staff, Weapon::Bow};
    constexpr std::array dresses = {Hex(0xf2c14e), Hex(0x6b3fa0), Hex(0x2f7d5b),
                                    Hex(0x3a6bb0), Hex(0xb8433a), Hex(0x6a4a34)};
    constexpr std::array skins = {Hex(0xf6dcc0), Hex(0xe8bf96), Hex(0xc99468)};
    FigureShape shape;
    shape.head = pick(heads);
    shape.weapon = pick(weapons);
    shape.cloth = engine::PlaceholderFor(key).color;
    shape.dress = pick(dresses);
    shape.skin = pick(skins);
    shape.has_cape = true;
    return shape;
}

class Sculptor {
  public:
    explicit Sculptor(const FigureShape& shape) : shape_(shape) {}

    std::unique_ptr<Mesh> Full() {
        switch (shape_.body) {
            case Body::Man:
                AddLegs(0.11f, dark);
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.36f, 0}, 0.74f, 0.36f, 0.19f, 8);
                On(Bone::Body, shape_.dress).Cylinder({0, 0.62f, 0}, 0.08f, 0.31f, 0.29f, 8);
                AddArms(0.08f, shape_.cloth);
                AddHead({0, 1.36f, 0}, 0.31f);
                break;
            case Body::Giant:
                AddLegs(0.17f, shape_.skin);
                On(Bone::Body, shape_.skin).Cylinder({0, 0.4f, 0}, 0.78f, 0.36f, 0.5f, 8);
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.34f, 0}, 0.3f, 0.42f, 0.4f, 8);
                AddArms(0.17f, shape_.skin);
                AddHead({0, 1.34f, 0.12f}, 0.27f);
                break;
            case Body::Rock:
                AddLegs(0.13f, shape_.cloth);
                On(Bone::Body, shape_.cloth).Ball({0, 0.72f, 0}, 0.44f, 8);
                AddArms(0.1f, shape_.skin);
                AddHead({0, 1.24f, 0.06f}, 0.33f);
                break;
            case Body::Ghost:
                On(Bone::Body, shape_.cloth).Cylinder({0, 0.3f, 0}, 0.8f, 0.1f, 0.27f, 8);
                AddArms(0.07f, shape_.cloth);
                AddHead({0, 1.32f, 0}, 0.3f);
                break;
            case Body::Beast:
                AddPaws(0.08f);
                On(Bone::Body, shape_.cloth).Box({{0, 0.62f, -0.05f}, {0.24f, 0.23f, 0.52f}});
                On(Bone::Tail, shape_.dress).Box({{0, 0.78f, -0.78f}, {0.04f, 0.04f, 0.24f}});
                AddHead({0, 0.95f, 0.62f}, 0.29f);
                break;
        }
        if (shape_.has_cape) {
            On(Bone::Tail, shape_.dress).Box({{0, 0.72f, -0.3f}, {0.27f, 0.36f, 0.03f}});
        }
        AddWeapon();
        return mesh_.Build();
    }

    // Six boxes: all that moves can still be told apart.
    std::unique_ptr<Mesh> Plain() {
        if (shape_.body == Body::Beast) {
            AddPaws(0.08f);
            On(Bone::Body, shape_.cloth).Box({{0, 0.62f, -0.05f}, {0.24f, 0.23f, 0.52f}});
            On(Bone::Head, shape_.skin).Box({{0, 0.95f, 0.62f}, {0.22f, 0.2f, 0.24f}});
            return mesh_.Build();
        }
        const float wide = shape_.body == Body::Giant ? 0.42f : 0.29f;
        AddLegs(0.12f, dark);
        AddArms(0.1f, shape_.cloth);
        On(Bone::Body, shape_.cloth).Box({{0, 0.78f, 0}, {wide, 0.34f, wide * 0.8f}});
        On(Bone::Head, shape_.skin).Box({{0, 1.38f, 0}, {0.26f, 0.27f, 0.25f}});
        return mesh_.Build();
    }

    std::unique_ptr<Mesh> Least() {
        const float wide = shape_.body == Body::Giant ? 0.44f : 0.3f;
        On(Bone::Body, shape_.cloth).Box({{0, 0.55f, 0}, {wide, 0.55f, wide * 0.8f}});
        On(Bone::Head, shape_.skin).Box({{0, 1.38f, 0}, {0.26f, 0.27f, 0.25f}});
        return mesh_.Build();
    }

  private:
    MeshBuilder& On(Bone bone, const Color& color) {
        return mesh_.OnBone(static_cast<int>(bone)).Paint(color);
    }

    void AddLegs(float thick, const Color& color) {
        for (const auto& [bone, x] : {std::pair(Bone::LeftLeg, -0.15f), std::pair(Bone::RightLeg, 0.15f)}) {
            On(bone, color).Box({{x, 0.24f, 0.02f}, {thick, 0.24f, thick * 1.25f}});
        }
    }
    void AddArms(float thick, const Color& color) {
        const float out = 0.26f + thick;
        for (const auto& [bone, x] : {std::pair(Bone::LeftArm, -out), std::pair(Bone::RightArm, out)}) {
            On(bone, color).Box({{x, 0.82f, 0.02f}, {thick, 0.27f, thick}});
        }
    }
    void AddPaws(float thick) {
        for (const auto& [bone, x, z] :
             {std::tuple(Bone::LeftArm, -0.17f, 0.32f), std::tuple(Bone::RightArm, 0.17f, 0.32f),
              std::tuple(Bone::LeftLeg, -0.17f, -0.42f), std::tuple(Bone::RightLeg, 0.17f, -0.42f)}) {
            On(bone, shape_.skin).Box({{x, 0.22f, z}, {thick, 0.22f, thick}});
        }
    }

    void AddHead(Vec3 middle, float size) {
        On(Bone::Head, shape_.skin).Ball(middle, size, 8);
        for (const float side : {-1.0f, 1.0f}) {
            On(Bone::Head, Hex(0x20242e));
            mesh_.Box({middle + Vec3(side * 0.36f, 0.08f, 0.9f) * size, Vec3(0.09f, 0.15f, 0.08f) * size});
        }
        mesh_.Paint(shape_.dress);
        AddHeadgear(middle, size);
    }

    void AddHeadgear(Vec3 middle, float size) {
        const auto at = [&](float x, float y, float z) { return middle + Vec3(x, y, z) * size; };
        switch (shape_.head) {
            case Head::Bare:
                break;
            case Head::Hair:
                mesh_.Cylinder(at(0, 0.25f, -0.08f), 0.85f * size, 1.06f * size, 0.45f * size, 8);
                mesh_.Box({at(0, -0.1f, -0.75f), Vec3(0.8f, 0.7f, 0.3f) * size});
                break;
            case Head::Helmet:
                mesh_.Paint(iron).Cylinder(at(0, 0.2f, 0), 0.75f * size, 1.1f * size, 0.6f * size, 8);
                mesh_.Paint(shape_.dress).Cylinder(at(0, 0.9f, 0), 0.8f * size, 0.16f * size, 0, 5);
                break;
            case Head::PointedHat:
                mesh_.Cylinder(at(0, 0.36f, 0), 0.12f * size, 1.4f * size, 1.3f * size, 10);
                mesh_.Cylinder(at(0, 0.45f, 0), 1.7f * size, 0.9f * size, 0, 8);
                break;
            case Head::Hood:
                mesh_.Cylinder(at(0, -0.5f, -0.22f), 1.75f * size, 1.12f * size, 0.2f * size, 8);
                break;
            case Head::Horns:
                for (const float side : {-1.0f, 1.0f}) {
                    mesh_.Cylinder(at(side * 0.8f, 0.35f, 0), 1.1f * size, 0.24f * size, 0, 5);
                }
                break;
            case Head::Ears:
                for (const float side : {-1.0f, 1.0f}) {
                    mesh_.Paint(shape_.skin).Box({at(side * 1.2f, 0.2f, 0), Vec3(0.5f, 0.2f, 0.08f) * size});
                }
                mesh_.Paint(shape_.dress).Cylinder(at(0, 0.7f, 0), 0.5f * size, 0.45f * size, 0, 6);
                break;
            case Head::Crown:
                mesh_.Paint(Hex(0xf2c14e))
                    .Cylinder(at(0, 0.5f, 0), 0.5f * size, 0.9f * size, 1.05f * size, 6);
                break;
        }
    }

    void AddWeapon() {
        constexpr Vec3 hand = {0.44f, 0.6f, 0.14f};
        const auto shaft = [&](float below, float length) {
            On(Bone::Weapon, wood).Cylinder(hand - Vec3(0, below, 0), length, 0.035f, 0.035f, 5);
            return hand + Vec3(0, length - below, 0);
        };
        switch (shape_.weapon) {
            case Weapon::None:
                break;
            case Weapon::Spear: {
                const Vec3 top = shaft(0.5f, 1.75f);
                mesh_.Paint(iron).Cylinder(top, 0.34f, 0.1f, 0, 4);
                break;
            }
            case Weapon::Sword:
                On(Bone::Weapon, Hex(0xe0b04a)).Box({hand + Vec3(0, 0.08f, 0), {0.16f, 0.035f, 0.05f}});
                On(Bone::Weapon, iron).Box({hand + Vec3(0, 0.58f, 0), {0.065f, 0.48f, 0.02f}});
                break;
            case Weapon::Axe: {
                const Vec3 top = shaft(0.35f, 1.3f);
                mesh_.Paint(iron).Box({top + Vec3(0.12f, -0.16f, 0), {0.24f, 0.2f, 0.03f}});
                break;
            }
            case Weapon::Staff: {
                const Vec3 top = shaft(0.55f, 1.75f);
                mesh_.Paint(Hex(0x7fe0ff)).Ball(top + Vec3(0, 0.1f, 0), 0.14f, 6);
                break;
            }
            case Weapon::Bow:
                On(Bone::Weapon, wood);
                for (const float side : {-1.0f, 1.0f}) {
                    mesh_.Box({hand + Vec3(0, side * 0.22f, 0.08f), {0.03f, 0.22f, 0.03f}});
                    mesh_.Box({hand + Vec3(0, side * 0.52f, 0), {0.025f, 0.14f, 0.025f}});
                }
                break;
            case Weapon::Club:
                On(Bone::Weapon, wood).Cylinder(hand - Vec3(0, 0.2f, 0), 1.05f, 0.05f, 0.15f, 6);
                break;
        }
    }

    const FigureShape& shape_;
    MeshBuilder mesh_{MeshBuilder::Corners::Shared};
};

}  // namespace

FigureShape ShapeOf(std::string_view key) {
    const auto named = std::find_if(std::begin(named_shapes), std::end(named_shapes), [&](const auto& row) {
        return key.find(row.word) != std::string_view::npos;
    });
    return named == std::end(named_shapes) ? ShapeFromNumber(key) : named->shape;
}

std::unique_ptr<Mesh> MakeFigure(const FigureShape& shape, FigureDetail detail) {
    Sculptor sculptor(shape);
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
