#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/world/mesh.h"

namespace game {

// How a model is built. The first fields are those that one can tell apart at a glance.
struct FigureShape {
    enum class Body : uint8_t {
        Tunic,
        Robe,
        Armour,
        Giant,
        Rock,
        Ghost,
        Beast,
        Crawler,
        Flyer,
        Nobody,
        // Things that stand on the field.
        Door,
        Burrow,
        Spring,
        Ice,  // around somebody else
    };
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
    // Details of which a figure can have any number.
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

// The shape for a key, by the words in it. The same key always has the same shape, also one without known
// words.
FigureShape ShapeOf(std::string_view key);
// Words in keys that have a shape of their own.
std::vector<std::string_view> KnownFigures();
std::unique_ptr<engine::Mesh> MakeFigure(const FigureShape& shape, FigureDetail detail);

}  // namespace game
