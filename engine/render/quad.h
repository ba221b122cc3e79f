#pragma once

#include <cmath>
#include <cstdint>

#include "engine/math/vector.h"

namespace engine {

// What draws a quad. Each has a program in quad_drawer.cpp.
enum class QuadKind : uint8_t {
    Box,           // a rounded box by its distance formula
    Picture,       // a part of a texture
    RoundPicture,  // the same, of a picture with round corners, or with one colour above and one below
    Dial,          // the same with smooth edges, filled around its centre
    Shape,         // an ellipse, a box whose corners differ, or all but one of these
    Line,          // from one point to another, with round ends
};

// Red in the lowest byte, opacity in the highest.
inline uint32_t PackColor(const Color& color) {
    const auto byte = [](float value) {
        return static_cast<uint32_t>(std::lround((value < 0 ? 0 : value > 1 ? 1 : value) * 255));
    };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}

// One upright rectangle as the vertex programs read it: four times four floats. `from` and `to` belong to its
// lower left and upper right corner, and change evenly between them, so that a quad can be cut anywhere.
struct Quad {
    Vec2 min;  // pixels
    Vec2 max;
    Vec2 from;  // Box, Shape, Line: the distance from its middle. Else: texels
    Vec2 to;
    uint32_t bottom_color = 0;  // of pictures, if not round, and of lines: their only colour
    uint32_t top_color = 0;
    uint32_t border_color = 0;
    float border = 0;  // its width; RoundPicture: the radius of the corners; Dial: of the circle, if any

    static constexpr uint32_t ellipse = 0xFFFFFFFF;

    union {
        struct {
            Vec2 half;  // of the box's size. Line: from its middle to its end
            float radius;
            float softness;  // over how many pixels the edge fades
        } box;
        struct {
            Vec2 half;
            uint32_t radii;  // in whole pixels, a byte each, clockwise from the upper left corner; or ellipse
            float open;      // above 0 all is filled but this shape, which lets so much of the light through
        } shape;
        struct {
            Vec2 middle;  // of the whole picture, in texels
            Vec2 half;    // of its size
        } round;
        struct {
            Vec2 middle;  // texels
            float turns;  // how much is filled, 0 to 1
            float start;  // radians, clockwise from the top
        } dial;
    };

    Quad() : box{{}, 0, 1} {}
};
static_assert(sizeof(Quad) == 64);

// Keeps the part of a quad between two corners.
inline void Cut(Quad& quad, Vec2 min, Vec2 max) {
    const Vec2 size = quad.max - quad.min;
    const Vec2 change = quad.to - quad.from;
    const Vec2 step = {change.x / size.x, change.y / size.y};
    quad.to = quad.from + (max - quad.min) * step;
    quad.from = quad.from + (min - quad.min) * step;
    quad.min = min;
    quad.max = max;
}

}  // namespace engine
