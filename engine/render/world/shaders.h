#pragma once

#include <array>
#include <span>
#include <string_view>

#include "engine/math/vector.h"

namespace engine {

// When things of a shader are drawn, in this order.
enum class Pass {
    Solid,
    Ground,  // flat on the ground, seen through: shadows, marks
};

// A property that may differ from draw to draw.
struct DrawProperty {
    std::string_view name;
    Vec4 otherwise = {};  // where neither the draw nor the material says anything
};

inline constexpr size_t most_draw_properties = 3;

// The programs read a mesh and, for each draw, its place and the values of its own properties. Every uniform
// whose name begins with "_" gets the property of that name from the material.
struct Shader {
    std::string_view name;
    Pass pass;
    std::array<DrawProperty, most_draw_properties> draw_properties;
    std::string_view vertex;
    std::string_view fragment;
};

std::span<const Shader> AllShaders();
const Shader* FindShader(std::string_view name);

}  // namespace engine
