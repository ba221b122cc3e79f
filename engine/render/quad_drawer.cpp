/*
 * Gathers quads into batches that share a group and sends each batch to OpenGL with one multi-draw
 * call. Add appends quads to the batch that BatchFor picks. Flush, run by End or when the buffer
 * is full, uploads the waiting batches back to back and draws them in turn. The vertex shaders
 * fetch the four texels of their quad by gl_VertexID, so a batch needs only the index of its first
 * quad. Begin has to come before Add, as it sets the target's size and restarts the order, and End
 * has to follow, or quads may stay waiting.
 */
#include "engine/render/quad_drawer.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/text.h"
#include "engine/render/gl.h"

namespace engine {

namespace {

// ---- programs. Nothing is declared flat and both triangles of a quad share their corners exactly: so the
// software driver sees the rectangle, which it fills several times faster than triangles.

constexpr std::string_view read_quad = R"(#version 430 core
uniform usamplerBuffer quads;
uniform vec2 to_clip;  // 2 / size of the target
uniform vec4 turn;     // columns of a rotation
uniform vec2 pivot;

vec4 part(int index) { return uintBitsToFloat(texelFetch(quads, gl_VertexID / 4 * 4 + index)); }
uvec4 raw_part(int index) { return texelFetch(quads, gl_VertexID / 4 * 4 + index); }
vec2 corner() { return vec2(gl_VertexID & 1, gl_VertexID >> 1 & 1); }
vec4 color(uint bytes) {
    vec4 straight = unpackUnorm4x8(bytes);
    return vec4(straight.rgb * straight.a, straight.a);
}
void place_pixel(vec2 pixel) {
    vec2 turned = pivot + mat2(turn.xy, turn.zw) * (pixel - pivot);
    gl_Position = vec4(turned * to_clip - 1, 0, 1);
}
)";

// Part 3 holds half the size of the box, the radius and the softness, which is divided by and so
// has to be above 0. The gradient follows at.y: minus half the height gives 0 and the first
// colour, plus half the height gives 1 and the second.
constexpr std::string_view box_vertex = R"(
out vec2 at;      // from the middle of the box
out vec4 shape;   // corner.xy: the middle of the rounding; its radius; 1 / softness
out float border;
out vec4 fill;
out vec4 border_color;

void main() {
    vec4 area = part(0), range = part(1), numbers = part(3);
    uvec4 colors = raw_part(2);
    at = mix(range.xy, range.zw, corner());
    shape = vec4(numbers.xy - numbers.z, numbers.z, 1 / numbers.w);
    // Without a border the fill reaches past the edge.
    border = colors.w == 0 ? -1000 : uintBitsToFloat(colors.w);
    float height = clamp(at.y / numbers.y * 0.5 + 0.5, 0, 1);
    fill = mix(color(colors.x), color(colors.y), height);
    border_color = color(colors.z);
    place_pixel(mix(area.xy, area.zw, corner()));
}
)";

// The distance is negative inside the box. With half a size of 50 x 20 and a radius of 8, shape is
// (42, 12, 8); at (50, 0) beyond is (8, -12) and the distance 8 - 8 = 0, so the edge is half
// covered. A border of 2 keeps its full colour down to a distance of -1.5 and has given way to the
// fill at -2.5.
constexpr std::string_view box_fragment = R"(#version 430 core
in vec2 at;
in vec4 shape;
in float border;
in vec4 fill;
in vec4 border_color;
out vec4 pixel;

void main() {
    vec2 beyond = abs(at) - shape.xy;
    float distance = length(max(beyond, 0)) + min(max(beyond.x, beyond.y), 0) - shape.z;
    float edge = clamp(0.5 - distance * shape.w, 0, 1);
    float inside = clamp(0.5 - distance - border, 0, 1);
    pixel = mix(border_color, fill, inside) * (edge * edge * (3 - 2 * edge));
}
)";

// The range is in texels, and texel brings it to the 0 to 1 that texture() takes. The locations
// have to agree with picture_fragment, since variables with a location are matched by it and not
// by name.
constexpr std::string_view picture_vertex = R"(
uniform vec2 texel;  // 1 / size of the texture
layout(location = 1) out vec2 at;
layout(location = 0) out vec4 tint;

void main() {
    vec4 area = part(0), range = part(1);
    at = mix(range.xy, range.zw, corner()) * texel;
    tint = color(raw_part(2).x);
    place_pixel(mix(area.xy, area.zw, corner()));
}
)";

// The tint is already multiplied by its alpha. The texels have to be so too, because Flush blends
// with GL_ONE.
constexpr std::string_view picture_fragment = R"(#version 430 core
uniform sampler2D picture;
layout(location = 1) in vec2 at;
layout(location = 0) in vec4 tint;
out vec4 pixel;

void main() {
    pixel = tint * texture(picture, at);
}
)";

// Part 3 holds the middle of the whole picture in texels and half its size in pixels. Where 100
// pixels show 200 texels, a point 40 texels from the middle is 20 pixels from it. Rounding and
// gradient depend on the whole, not on the quad, so they stay the same if a quad shows just a
// piece of it.
constexpr std::string_view round_picture_vertex = R"(
uniform vec2 texel;
out vec2 at;
out vec4 tint;
out vec2 from_middle;  // pixels
out vec3 shape;        // the middle of the rounding; its radius

void main() {
    vec4 area = part(0), range = part(1), whole = part(3);
    vec2 texels = mix(range.xy, range.zw, corner());
    at = texels * texel;
    from_middle = (texels - whole.xy) * (area.zw - area.xy) / (range.zw - range.xy);
    uvec4 colors = raw_part(2);
    tint = mix(color(colors.x), color(colors.y), clamp(from_middle.y / whole.w * 0.5 + 0.5, 0, 1));
    float radius = part(2).w;
    shape = vec3(whole.zw - radius, radius);
    place_pixel(mix(area.xy, area.zw, corner()));
}
)";

// Between the roundings the distance is minus the radius, so full strength needs a radius of at
// least 0.5: with 8 it is clamp(8.5) = 1.
constexpr std::string_view round_picture_fragment = R"(#version 430 core
uniform sampler2D picture;
in vec2 at;
in vec4 tint;
in vec2 from_middle;
in vec3 shape;
out vec4 pixel;

void main() {
    float distance = length(max(abs(from_middle) - shape.xy, 0)) - shape.z;
    pixel = tint * texture(picture, at) * clamp(0.5 - distance, 0, 1);
}
)";

// Part 3 holds the pin in texels, the filled share and the starting angle in radians. Each hand is
// a line through the pin, and hands holds the signed distances to both. From angle 0 with a share
// of 0.25 they are x and y, so the quarter where both are positive is filled. A full dial gets
// 1000 instead, or a faint seam would show where the two hands meet. Without a radius the circle
// is made too large to cut anything.
constexpr std::string_view dial_vertex = R"(
uniform vec2 texel;
out vec2 at;
out vec4 tint;
out vec4 place;     // pixels from the middle of the quad; half its size
out vec2 hands;     // pixels from the two hands, inside the filled part
out float is_wide;  // more than half is filled
out vec3 circle;    // pixels from its middle; its radius

void main() {
    vec4 area = part(0), range = part(1), dial = part(3);
    vec2 half_size = (area.zw - area.xy) * 0.5;
    // Half a pixel more on every side, in which the edge fades.
    vec2 outwards = corner() * 2 - 1;
    place = vec4(outwards * (half_size + 0.5), half_size);
    vec2 texels_a_pixel = (range.zw - range.xy) / (area.zw - area.xy);
    vec2 texels = (range.xy + range.zw) * 0.5 + place.xy * texels_a_pixel;
    at = texels * texel;
    tint = color(raw_part(2).x);
    vec2 from_pin = (texels - dial.xy) / texels_a_pixel;
    float end = dial.w + dial.z * 6.2831853;
    hands = vec2(dot(from_pin, vec2(cos(dial.w), -sin(dial.w))), dot(from_pin, vec2(-cos(end), sin(end))));
    is_wide = dial.z > 0.5 ? 1 : 0;
    float radius = part(2).w;
    circle = vec3(from_pin, radius > 0 ? radius : 1e5);
    if (dial.z >= 1) hands = vec2(1000);
    place_pixel((area.xy + area.zw) * 0.5 + place.xy);
}
)";

// Up to one half a pixel must lie inside both hands, hence min; beyond that one of them is enough,
// hence max. The nearest limit decides the opacity: 0.5 right on it, and 0 half a pixel outside,
// which is where the widened quad ends.
constexpr std::string_view dial_fragment = R"(#version 430 core
uniform sampler2D picture;
in vec2 at;
in vec4 tint;
in vec4 place;
in vec2 hands;
in float is_wide;
in vec3 circle;
out vec4 pixel;

void main() {
    vec2 to_edge = place.zw - abs(place.xy);
    float filled = is_wide > 0.5 ? max(hands.x, hands.y) : min(hands.x, hands.y);
    float inside = min(min(filled, circle.z - length(circle.xy)), min(to_edge.x, to_edge.y));
    pixel = tint * texture(picture, at) * clamp(inside + 0.5, 0, 1);
}
)";

// The four radii are bytes of one number, the lowest for the upper left corner, so they are whole
// pixels: 0x0808 rounds both upper corners by 8. All bits set means an ellipse, so four radii of
// 255 can't be asked for.
constexpr std::string_view shape_vertex = R"(
out vec2 at;      // from the middle of the shape
out vec4 radii;   // clockwise from the upper left corner; below 0 it's an ellipse
out vec4 shape;   // half its size; how much it lets through, where all else is filled; the border
out vec4 fill;
out vec4 border_color;

void main() {
    vec4 area = part(0), range = part(1), numbers = part(3);
    uvec4 colors = raw_part(2);
    uint corners = raw_part(3).z;
    at = mix(range.xy, range.zw, corner());
    radii = corners == 0xFFFFFFFFu ? vec4(-1) : round(unpackUnorm4x8(corners) * 255);
    shape = vec4(numbers.xy, numbers.w, colors.w == 0 ? -1000 : uintBitsToFloat(colors.w));
    fill = mix(color(colors.x), color(colors.y), clamp(at.y / numbers.y * 0.5 + 0.5, 0, 1));
    border_color = color(colors.z);
    place_pixel(mix(area.xy, area.zw, corner()));
}
)";

// The ellipse has no simple exact distance, so its equation is divided by its slope. For a circle
// that is exact: radius 10 at 12 gives 1.2 * 0.2 / 0.12 = 2. The 1e-4 avoids 0 / 0 in the middle.
// With shape.z above 0 the picture is turned inside out: the fill covers the surroundings, and
// 0.25 leaves three quarters of it within the shape.
constexpr std::string_view shape_fragment = R"(#version 430 core
in vec2 at;
in vec4 radii;
in vec4 shape;
in vec4 fill;
in vec4 border_color;
out vec4 pixel;

float beyond_ellipse() {
    vec2 part = at / shape.xy + 1e-4;
    float reach = length(part);
    return reach * (reach - 1) / length(part / shape.xy);
}
float beyond_box() {
    vec2 pair = at.x < 0 ? radii.xw : radii.yz;
    float radius = at.y > 0 ? pair.x : pair.y;
    vec2 beyond = abs(at) - shape.xy + radius;
    return length(max(beyond, 0)) + min(max(beyond.x, beyond.y), 0) - radius;
}

void main() {
    float distance = radii.x < 0 ? beyond_ellipse() : beyond_box();
    float edge = clamp(0.5 - distance, 0, 1);
    float inside = clamp(0.5 - distance - shape.w, 0, 1);
    pixel = shape.z > 0 ? fill * (1 - edge * shape.z) : mix(border_color, fill, inside) * edge;
}
)";

constexpr std::string_view line_vertex = R"(
out vec2 at;  // from the middle of the line
out vec4 shape;  // from there to its end; half its width; 1 / softness
out vec4 tint;

void main() {
    vec4 area = part(0), range = part(1), numbers = part(3);
    at = mix(range.xy, range.zw, corner());
    shape = vec4(numbers.xyz, 1 / numbers.w);
    tint = color(raw_part(2).x);
    place_pixel(mix(area.xy, area.zw, corner()));
}
)";

// The nearest point of the line is found by projection and clamped to its ends, which makes them
// round. For a half line of (10, 0) and half a width of 2, the point (13, 0) is 3 from the end and
// so 1 outside. The 1e-6 lets a line without length become a dot.
constexpr std::string_view line_fragment = R"(#version 430 core
in vec2 at;
in vec4 shape;
in vec4 tint;
out vec4 pixel;

void main() {
    float along = clamp(dot(at, shape.xy) / max(dot(shape.xy, shape.xy), 1e-6), -1, 1);
    float distance = length(at - shape.xy * along) - shape.z;
    float edge = clamp(0.5 - distance * shape.w, 0, 1);
    pixel = tint * (edge * edge * (3 - 2 * edge));
}
)";

// The vertex text has no #version of its own, because read_quad goes in front of it and brings
// one.
struct ProgramText {
    std::string_view vertex;
    std::string_view fragment;
};
// In the order of QuadKind.
constexpr ProgramText program_texts[] = {
    {box_vertex, box_fragment},
    {picture_vertex, picture_fragment},
    {round_picture_vertex, round_picture_fragment},
    {dial_vertex, dial_fragment},
    {shape_vertex, shape_fragment},
    {line_vertex, line_fragment},
};

// A uniform that a program doesn't use, such as texel for boxes, has location -1, which glUniform
// ignores. So Draw needn't ask which ones exist.
struct Program {
    GLuint name;
    GLint to_clip;
    GLint texel;
    GLint turn;
    GLint pivot;

    // The name has to stay the first member: members are initialised in the order of their
    // declaration, and the others need it.
    explicit Program(const ProgramText& text)
        : name(MakeProgram(Concat(read_quad, text.vertex), text.fragment)),
          to_clip(glGetUniformLocation(name, "to_clip")),
          texel(glGetUniformLocation(name, "texel")),
          turn(glGetUniformLocation(name, "turn")),
          pivot(glGetUniformLocation(name, "pivot")) {
        // glUniform1i sets the program in use, so this has to come first.
        glUseProgram(name);
        glUniform1i(glGetUniformLocation(name, "picture"), 0);
        // Unit 1 is where Flush puts the buffer; unit 0 is for the texture of a batch.
        glUniform1i(glGetUniformLocation(name, "quads"), 1);
    }
};

// The corners of so many quads just fit into 16-bit indices.
constexpr size_t most_quads = TexelBuffer::most_bytes / sizeof(Quad);
// The software driver breaks longer calls into parts that begin in the middle of a quad, and then it sees no
// rectangles. Other drivers don't mind.
constexpr size_t quads_a_call = 160;

}  // namespace

// Owns the OpenGL objects. Its constructor and destructor both call OpenGL, so the context has to
// be current for each.
struct QuadDrawer::Driver {
    std::shared_ptr<DeadNames> dead = DeadNames::Current();
    std::vector<Program> programs;  // by QuadKind
    GLuint vertex_array = 0;
    GLuint corner_buffer = 0;
    // Texels are raw integers, so that floats and packed colours can share a quad; the shaders
    // turn the bits back into floats where needed.
    TexelBuffer quads{GL_RGBA32UI};

    Driver();
    ~Driver();

    void Upload(std::span<const Batch> batches, size_t count);
    void Draw(const Batch& batch, size_t first, int width, int height);
};

QuadDrawer::Driver::Driver() {
    for (const ProgramText& text : program_texts) programs.emplace_back(text);
    glGenVertexArrays(1, &vertex_array);
    // Flush binds just this array before drawing. The array remembers the index buffer, so it has
    // to be bound before the corners are made.
    glBindVertexArray(vertex_array);
    corner_buffer = MakeQuadCorners(most_quads);
}

QuadDrawer::Driver::~Driver() {
    for (const Program& program : programs) glDeleteProgram(program.name);
    glDeleteBuffers(1, &corner_buffer);
    glDeleteVertexArrays(1, &vertex_array);
    dead->Delete();
}

// Here `count` has to be the sum of the batches' quads. They lie in the order of the batches,
// which Flush relies on when it adds up `first`.
void QuadDrawer::Driver::Upload(std::span<const Batch> batches, size_t count) {
    quads.Fill(nullptr, count * sizeof(Quad));
    size_t at = 0;
    for (const Batch& batch : batches) {
        const size_t size = batch.quads.size() * sizeof(Quad);
        quads.FillPart(at, batch.quads.data(), size);
        at += size;
    }
}

// Here `first` counts the quads of the batches before this one in the buffer.
void QuadDrawer::Driver::Draw(const Batch& batch, size_t first, int width, int height) {
    const QuadGroup& group = batch.group;
    const Program& program = programs[static_cast<size_t>(group.kind)];
    glUseProgram(program.name);
    // With a width of 800 pixel 400 becomes 400 * 2 / 800 - 1 = 0, the middle of clip space.
    glUniform2f(program.to_clip, 2 / static_cast<float>(width), 2 / static_cast<float>(height));
    const float radians = group.turn.degrees * std::numbers::pi_v<float> / 180;
    glUniform4f(program.turn, std::cos(radians), std::sin(radians), -std::sin(radians), std::cos(radians));
    glUniform2f(program.pivot, group.turn.pivot.x, group.turn.pivot.y);
    if (group.texture) {
        const GpuTexture& texture = TextureUploader::Upload(*group.texture, dead);
        glBindTexture(GL_TEXTURE_2D, texture.name);
        glUniform2f(program.texel, 1 / static_cast<float>(texture.width),
                    1 / static_cast<float>(texture.height));
    }
    // The scissor takes whole pixels, so fractions of the clip are dropped.
    const bool turned = group.turn.degrees != 0;
    if (turned) {
        const Rect& clip = group.turn.clip;
        glEnable(GL_SCISSOR_TEST);
        glScissor(static_cast<GLint>(clip.x), static_cast<GLint>(clip.y), static_cast<GLsizei>(clip.width),
                  static_cast<GLsizei>(clip.height));
    }

    // One more than the quotient, for a last call that isn't full. Add never lets more than
    // most_quads wait, so a batch can't overrun these.
    std::array<GLsizei, most_quads / quads_a_call + 1> counts;
    std::array<const void*, most_quads / quads_a_call + 1> starts;
    size_t calls = 0;
    // 400 quads become calls of 160, 160 and 80, with 960, 960 and 480 indices. If `first` is 10,
    // they start at the bytes 120, 2040 and 3960 of the index buffer.
    for (size_t at = 0; at < batch.quads.size(); at += quads_a_call, ++calls) {
        counts[calls] = static_cast<GLsizei>(std::min(quads_a_call, batch.quads.size() - at) * 6);
        starts[calls] = reinterpret_cast<const void*>((first + at) * 6 * sizeof(uint16_t));
    }
    glMultiDrawElements(GL_TRIANGLES, counts.data(), GL_UNSIGNED_SHORT, starts.data(),
                        static_cast<GLsizei>(calls));
    // Otherwise the next batch would be cut by this clip as well.
    if (turned) glDisable(GL_SCISSOR_TEST);
}

QuadDrawer::QuadDrawer() : driver_(std::make_unique<Driver>()) {}
QuadDrawer::~QuadDrawer() = default;

void QuadDrawer::Begin(int width, int height) {
    width_ = width;
    height_ = height;
    drawn_quads_ = 0;
    draw_calls_ = 0;
    order_.Begin(width, height);
}

// A list that doesn't fit is split: with room for 10 more, 30 quads become 10, a Flush and 20. An
// empty list leaves no batch behind.
void QuadDrawer::Add(const QuadGroup& group, const Rect& area, std::span<const Quad> quads) {
    while (!quads.empty()) {
        if (waiting_quads_ == most_quads) Flush();
        const std::span<const Quad> fitting =
            quads.first(std::min(quads.size(), most_quads - waiting_quads_));
        // Asked for after the Flush above, which empties the batches and would leave an earlier
        // reference pointing to a stale one.
        Batch& batch = BatchFor(group, area);
        batch.quads.insert(batch.quads.end(), fitting.begin(), fitting.end());
        waiting_quads_ += fitting.size();
        quads = quads.subspan(fitting.size());
    }
}

void QuadDrawer::End() {
    Flush();
    driver_->dead->Delete();
}

// The search starts at the batch that LatestBelow names, since a batch before it would be drawn
// too early and end up covered. If that is the last batch and has another group, a new one is
// begun, even if an older one has the right group. The reference holds until the next call, which
// may move the batches.
QuadDrawer::Batch& QuadDrawer::BatchFor(const QuadGroup& group, const Rect& area) {
    auto index = static_cast<size_t>(order_.LatestBelow(area));
    while (index < used_ && batches_[index].group != group) ++index;
    order_.Put(area, static_cast<int>(index));
    if (index == used_) {
        if (used_ == batches_.size()) batches_.emplace_back();
        ++used_;
        // A batch used before is taken over: clear() keeps the memory of its quads.
        batches_[index].group = group;
        batches_[index].quads.clear();
    }
    return batches_[index];
}

void QuadDrawer::Flush() {
    if (waiting_quads_ == 0) return;
    // Batches from used_ on still hold quads of earlier rounds and must not be drawn.
    const std::span<const Batch> batches(batches_.data(), used_);
    driver_->Upload(batches, waiting_quads_);
    glViewport(0, 0, width_, height_);
    glBindVertexArray(driver_->vertex_array);
    driver_->quads.Use(GL_TEXTURE1);
    // Draw binds textures to the active unit, and the programs read the picture from unit 0.
    glActiveTexture(GL_TEXTURE0);
    glEnable(GL_BLEND);
    // For colours already multiplied by their alpha, as the shaders put them out.
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    size_t first = 0;
    for (const Batch& batch : batches) {
        driver_->Draw(batch, first, width_, height_);
        first += batch.quads.size();
    }
    drawn_quads_ += static_cast<int>(waiting_quads_);
    draw_calls_ += static_cast<int>(used_);
    waiting_quads_ = 0;
    used_ = 0;
    // Batch numbers start again at 0, so the areas noted for the old ones have to go.
    order_.Begin(width_, height_);
}

}  // namespace engine
