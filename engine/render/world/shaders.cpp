/*
 * Holds the texts of the world's GLSL programs in one constant table and finds them by name. The
 * texts are bodies only: world_drawer.cpp puts its own start before each, which brings the version
 * and helpers such as `value`, `to_world` and `light`. A vertex text reads the draw's properties
 * by number, so `value(n)` belongs to entry n, counted from 0, of its row's property list. What it
 * hands on has to match the `in` names of the fragment text in the same row.
 */
#include "engine/render/world/shaders.h"

#include <algorithm>

namespace engine {

namespace {

constexpr std::string_view mesh_vertex = R"(
out vec4 surface;
out vec2 at;
out vec3 facing;

void main() {
    surface = color * value(0);
    at = texture_place;
    facing = turned(normal);
    place_vertex(to_world(position));
}
)";

// `_MainTex` is no property of a draw, so it comes from the material. The alpha of `surface` is
// dropped, as solid things aren't blended.
constexpr std::string_view mesh_fragment = R"(
uniform sampler2D _MainTex;
in vec4 surface;
in vec2 at;
in vec3 facing;
out vec4 pixel;

void main() {
    pixel = vec4(surface.rgb * texture(_MainTex, at).rgb * light(facing), 1);
}
)";

// Flat surfaces with hard edges, whatever normals their corners have.
constexpr std::string_view faceted_vertex = R"(
out vec3 surface;
out vec3 place;

void main() {
    surface = color.rgb * value(0).rgb;
    place = to_world(position);
    place_vertex(place);
}
)";

// Both derivatives of the place lie in the triangle's plane, so their cross product is its normal,
// the same all over the triangle. Swapping the two would turn the normal round.
constexpr std::string_view faceted_fragment = R"(
in vec3 surface;
in vec3 place;
out vec4 pixel;

void main() {
    pixel = vec4(surface * light(cross(dFdy(place), dFdx(place))), 1);
}
)";

// The bone moves the vertex first, then the draw's place does. Each matrix row is stored as a
// column of `mat3x4`, so the vector stands on the left. The normal gets 0 as its fourth part,
// which leaves the shift out. A `value(1).x` of 1 makes the surface black, 0 leaves its color.
constexpr std::string_view skinned_vertex = R"(
out vec4 surface;
out vec2 at;
out vec3 facing;

void main() {
    mat3x4 rows = baked_bone();
    surface = color * value(2) * vec4(vec3(1 - value(1).x), 1);
    at = texture_place;
    facing = turned(vec4(normal, 0) * rows);
    place_vertex(to_world(vec4(position, 1) * rows));
}
)";

constexpr std::string_view figure_vertex = R"(
out vec3 surface;
out vec3 place;

void main() {
    surface = color.rgb * value(2).rgb * (1 - value(1).x);
    place = to_world(vec4(position, 1) * baked_bone());
    place_vertex(place);
}
)";

// Places from 0 to 1 become -1 to 1, so the square's middle is at 0 and a length of 1 reaches its
// sides.
constexpr std::string_view marker_vertex = R"(
out vec2 at;
out vec4 inner;
out vec4 outer;
out vec4 angle;

void main() {
    at = texture_place * 2 - 1;
    inner = value(0);
    outer = value(1);
    angle = value(2);
    place_vertex(to_world(position));
}
)";

// A circle that fills a unit square, or the part of it that opens towards the square's left side. Rings run
// outwards from its middle.
constexpr std::string_view marker_fragment = R"(
in vec2 at;
in vec4 inner;
in vec4 outer;
in vec4 angle;
out vec4 pixel;

void main() {
    float reach = length(at);
    float smooth_step = fwidth(reach);
    float half_angle = radians(angle.x) * 0.5;
    float away = abs(atan(at.y, -at.x));
    // Distances from the edges, inwards.
    float to_rim = 1 - reach;
    // On its way here a whole circle may lose a little.
    float to_side = angle.x > 359.9 ? 1 : (half_angle - away) * reach;
    float inside = clamp(min(to_rim, to_side) / smooth_step + 0.5, 0, 1);
    float edge = 1 - smoothstep(0.02, 0.05, min(to_rim, to_side));
    float ring = pow(fract(reach * 2 - seconds * 0.6), 4) * 0.35;
    float strength = inside * (0.16 + 0.14 * reach + ring + 0.7 * edge);
    vec4 mixed = mix(inner, outer, clamp(ring * 2 + edge * 0.4, 0, 1));
    pixel = vec4(mixed.rgb, 1) * mixed.a * min(strength, 1);
}
)";

// A bar that fills a unit square; stripes run from its lower end to its upper.
constexpr std::string_view bar_fragment = R"(
in vec2 at;
in vec4 inner;
in vec4 outer;
in vec4 angle;
out vec4 pixel;

void main() {
    float to_edge = 1 - abs(at.x);
    float edge = 1 - smoothstep(0.08, 0.16, to_edge);
    float stripe = pow(fract(at.y * 2 - seconds * 0.8), 4) * 0.35;
    float strength = 0.2 + stripe + 0.6 * edge;
    vec4 mixed = mix(inner, outer, clamp(stripe * 2 + edge * 0.4, 0, 1));
    pixel = vec4(mixed.rgb, 1) * mixed.a * strength;
}
)";

// A dark spot that fades towards the sides of its unit square.
constexpr std::string_view shadow_fragment = R"(
in vec2 at;
in vec4 inner;
in vec4 outer;
in vec4 angle;
out vec4 pixel;

void main() {
    pixel = vec4(0, 0, 0, inner.a * (1 - smoothstep(0.3, 1, length(at))));
}
)";

constexpr Vec4 white = {1, 1, 1, 1};
// In degrees, and above the 359.9 at which marker_fragment stops looking for sides, so a marker
// without an angle is a full circle.
constexpr Vec4 whole_circle = {360, 0, 0, 0};

// Left out, the first two are zero: frame 0 with no offset, and not blackened.
constexpr std::array<DrawProperty, most_draw_properties> baked_bones = {
    {{"_GPUSkinning_FrameIndex_PixelSegmentation"}, {"_IsBlack"}, {"_Color", white}}};

constexpr Shader shaders[] = {
    {"Mesh", Pass::Solid, {{{"_Color", white}}}, mesh_vertex, mesh_fragment},
    {"Faceted", Pass::Solid, {{{"_Color", white}}}, faceted_vertex, faceted_fragment},
    {"Skinned", Pass::Solid, baked_bones, skinned_vertex, mesh_fragment},
    {"Figure", Pass::Solid, baked_bones, figure_vertex, faceted_fragment},
    {"Marker",
     Pass::Ground,
     {{{"_Color", white}, {"_FlowColor", white}, {"_Angle", whole_circle}}},
     marker_vertex,
     marker_fragment},
    {"MarkerBar", Pass::Ground, {{{"_Color", white}, {"_FlowColor", white}}}, marker_vertex, bar_fragment},
    {"Shadow", Pass::Ground, {{{"_Color", {0, 0, 0, 0.45f}}}}, marker_vertex, shadow_fragment},
};

}  // namespace

std::span<const Shader> AllShaders() {
    return shaders;
}

// The result points into the table itself. DrawGroup subtracts the table's start from such an
// address to find the program, so a copied Shader won't do. A name that isn't there gives null.
const Shader* FindShader(std::string_view name) {
    const auto found = std::find_if(std::begin(shaders), std::end(shaders),
                                    [&](const Shader& shader) { return shader.name == name; });
    return found == std::end(shaders) ? nullptr : found;
}

}  // namespace engine
