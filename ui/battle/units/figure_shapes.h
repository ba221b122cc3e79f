#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "engine/math/vector.h"
#include "engine/render/world/mesh.h"

namespace game {

// How a model is built. What can be told apart at a glance comes first.
struct FigureShape {
    enum class Body : uint8_t { Man, Giant, Beast, Ghost, Rock };
    enum class Head : uint8_t { Hair, Helmet, PointedHat, Hood, Horns, Ears, Crown, Bare };
    enum class Weapon : uint8_t { None, Spear, Sword, Axe, Staff, Bow, Club };

    Body body = Body::Man;
    Head head = Head::Hair;
    Weapon weapon = Weapon::None;
    engine::Color cloth = engine::Hex(0x8a6a4a);
    engine::Color skin = engine::Hex(0xf2d7b8);
    engine::Color dress = engine::Hex(0x5a4632);  // of the head, and the cape of whoever has one
    float height = 2;                             // metres
    bool has_cape = false;
};

enum class FigureDetail : uint8_t {
    Full,   // some hundred corners
    Plain,  // below fifty, all parts that move
    Least,  // a body and a head
};

// By the words of the key: the same one each time, also for keys that nobody has thought of.
FigureShape ShapeOf(std::string_view key);
std::unique_ptr<engine::Mesh> MakeFigure(const FigureShape& shape, FigureDetail detail);

}  // namespace game
