#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/world/mesh.h"

namespace game {

// How a model is built. What can be told apart at a glance comes first.
struct FigureShape {
    enum class Body : uint8_t { Tunic, Robe, Armour, Giant, Rock, Ghost, Beast, Crawler, Flyer, Nobody };
    enum class Head : uint8_t {
        Bare,
        Hair,
        LongHair,
        Band,
        Wreath,
        Crown,
        Helmet,
        Hood,
        PointedHat,
        FeatherHat,
        Horns,
        Crest
    };
    enum class Weapon : uint8_t { None, Spear, Sword, Axe, Hammer, Staff, Bow, Club, Trident, Dagger, Gun };
    // Any number of these.
    enum Extra : uint16_t {
        Cape = 1,
        Shield = 2,
        Beard = 4,
        Ears = 8,
        Snout = 16,
        Wings = 32,
        Tail = 64,
        Skull = 128,
        Rider = 256,
    };

    Body body = Body::Tunic;
    Head head = Head::Hair;
    Weapon weapon = Weapon::None;
    uint32_t cloth = 0x8a6a4a;
    uint32_t gear = 0x5a4632;  // hat, cape, shield, belt, wings
    uint32_t hair = 0x5a4632;  // and beard, or fur
    uint32_t skin = 0xf2d7b8;
    uint16_t extras = 0;
    float height = 2;  // metres
};

enum class FigureDetail : uint8_t {
    Full,   // some hundred corners
    Plain,  // below fifty, all parts that move
    Least,  // a body and a head
};

// By the words of the key: the same one each time, also for keys that nobody has thought of.
FigureShape ShapeOf(std::string_view key);
// Words that lead to a look of their own.
std::vector<std::string_view> KnownFigures();
std::unique_ptr<engine::Mesh> MakeFigure(const FigureShape& shape, FigureDetail detail);

}  // namespace game
