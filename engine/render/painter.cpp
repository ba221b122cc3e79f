#include "engine/render/painter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/text.h"
#include "engine/render/draw_order.h"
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
void place(vec2 pixel) {
    vec2 turned = pivot + mat2(turn.xy, turn.zw) * (pixel - pivot);
    gl_Position = vec4(turned * to_clip - 1, 0, 1);
}
)";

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
    place(mix(area.xy, area.zw, corner()));
}
)";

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

constexpr std::string_view picture_vertex = R"(
uniform vec2 texel;  // 1 / size of the texture
layout(location = 1) out vec2 at;
layout(location = 0) out vec4 tint;

void main() {
    vec4 area = part(0), range = part(1);
    at = mix(range.xy, range.zw, corner()) * texel;
    tint = color(raw_part(2).x);
    place(mix(area.xy, area.zw, corner()));
}
)";

constexpr std::string_view picture_fragment = R"(#version 430 core
uniform sampler2D picture;
layout(location = 1) in vec2 at;
layout(location = 0) in vec4 tint;
out vec4 pixel;

void main() {
    pixel = tint * texture(picture, at);
}
)";

constexpr std::string_view dial_vertex = R"(
uniform vec2 texel;
out vec2 at;
out vec4 tint;
out vec2 sides;     // pixels from the two hands, inside the filled part
out float is_wide;  // more than half is filled

void main() {
    vec4 area = part(0), range = part(1), dial = part(3);
    vec2 from_middle = mix(range.xy, range.zw, corner()) - dial.xy;
    at = mix(range.xy, range.zw, corner()) * texel;
    tint = color(raw_part(2).x);
    from_middle *= (area.zw - area.xy) / (range.zw - range.xy);
    float end = dial.w + dial.z * 6.2831853;
    sides = vec2(dot(from_middle, vec2(cos(dial.w), -sin(dial.w))),
                 dot(from_middle, vec2(-cos(end), sin(end))));
    is_wide = dial.z > 0.5 ? 1 : 0;
    place(mix(area.xy, area.zw, corner()));
}
)";

constexpr std::string_view dial_fragment = R"(#version 430 core
uniform sampler2D picture;
in vec2 at;
in vec4 tint;
in vec2 sides;
in float is_wide;
out vec4 pixel;

void main() {
    float inside = is_wide > 0.5 ? max(sides.x, sides.y) : min(sides.x, sides.y);
    pixel = tint * texture(picture, at) * clamp(inside + 0.5, 0, 1);
}
)";

struct ProgramText {
    QuadKind kind;
    std::string_view vertex;
    std::string_view fragment;
};
constexpr ProgramText program_texts[] = {
    {QuadKind::Box, box_vertex, box_fragment},
    {QuadKind::Picture, picture_vertex, picture_fragment},
    {QuadKind::Dial, dial_vertex, dial_fragment},
};

struct Program {
    GLuint name;
    GLint to_clip;
    GLint texel;
    GLint turn;
    GLint pivot;

    explicit Program(const ProgramText& text)
        : name(MakeProgram(Concat(read_quad, text.vertex), text.fragment)),
          to_clip(glGetUniformLocation(name, "to_clip")),
          texel(glGetUniformLocation(name, "texel")),
          turn(glGetUniformLocation(name, "turn")),
          pivot(glGetUniformLocation(name, "pivot")) {
        glUseProgram(name);
        glUniform1i(glGetUniformLocation(name, "picture"), 0);
        glUniform1i(glGetUniformLocation(name, "quads"), 1);
    }
};

// So many fit into the smallest buffer texture that a driver may have, and their corners into 16-bit indices.
constexpr size_t most_quads = 16384;

// Turned lists are drawn one by one: their quads are no upright rectangles, so neither can they be cut.
struct Turn {
    float degrees = 0;
    Vec2 pivot;
    Rect clip = Placement::everywhere;

    bool operator==(const Turn&) const = default;
};

struct Batch {
    QuadKind kind;
    Texture* texture;
    Turn turn;
    std::vector<Quad> quads;
};

uint32_t Fade(uint32_t color, float opacity) {
    const auto alpha = static_cast<uint32_t>(std::lround(static_cast<float>(color >> 24) * opacity));
    return (color & 0xFFFFFF) | alpha << 24;
}

void Scale(Quad& quad, QuadKind kind, float scale) {
    quad.min = quad.min * scale;
    quad.max = quad.max * scale;
    if (kind != QuadKind::Box) return;
    quad.from = quad.from * scale;
    quad.to = quad.to * scale;
    quad.border *= scale;
    quad.box.half = quad.box.half * scale;
    quad.box.radius *= scale;
    if (quad.box.softness > 1) quad.box.softness *= scale;
}

bool UsesTexture(QuadKind kind) {
    return kind != QuadKind::Box;
}

float FarthestCorner(const Rect& area, Vec2 from) {
    const Vec2 reach = {std::max(std::abs(area.x - from.x), std::abs(area.Max().x - from.x)),
                        std::max(std::abs(area.y - from.y), std::abs(area.Max().y - from.y))};
    return Length(reach);
}

Vec2 Rounded(Vec2 v) {
    return {std::round(v.x), std::round(v.y)};
}

}  // namespace

struct Painter::State {
    std::shared_ptr<DeadNames> dead = std::make_shared<DeadNames>();
    std::vector<Program> programs;
    GLuint vertex_array = 0;
    GLuint buffers[2] = {};  // corners, quads
    GLuint quad_texture = 0;

    int width = 0;
    int height = 0;
    DrawOrder order;
    std::vector<Batch> batches;  // those behind `used` keep their memory for the next frame
    size_t used = 0;
    size_t quads = 0;
    Counts counts;
    Counts last_counts;

    State();
    ~State();

    Rect Target() const { return {0, 0, static_cast<float>(width), static_cast<float>(height)}; }
    Batch& BatchFor(const PaintList::Run& run, const Rect& area, const Turn& turn);
    void Add(const PaintList& list, const PaintList::Run& run, const Placement& placement);
    void Flush();
    void DrawBatch(const Batch& batch, size_t first);
};

Painter::State::State() {
    for (const ProgramText& text : program_texts) programs.emplace_back(text);
    glGenVertexArrays(1, &vertex_array);
    glBindVertexArray(vertex_array);
    glGenBuffers(2, buffers);

    std::vector<uint16_t> corners;
    corners.reserve(most_quads * 6);
    for (size_t quad = 0; quad < most_quads; ++quad) {
        for (const int corner : {0, 1, 2, 2, 1, 3}) corners.push_back(static_cast<uint16_t>(quad * 4 + corner));
    }
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffers[0]);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * 2), corners.data(),
                 GL_STATIC_DRAW);

    glBindBuffer(GL_TEXTURE_BUFFER, buffers[1]);
    glGenTextures(1, &quad_texture);
    glBindTexture(GL_TEXTURE_BUFFER, quad_texture);
    glTexBuffer(GL_TEXTURE_BUFFER, GL_RGBA32UI, buffers[1]);
}

Painter::State::~State() {
    for (const Program& program : programs) glDeleteProgram(program.name);
    glDeleteTextures(1, &quad_texture);
    glDeleteBuffers(2, buffers);
    glDeleteVertexArrays(1, &vertex_array);
    dead->Delete();
}

Batch& Painter::State::BatchFor(const PaintList::Run& run, const Rect& area, const Turn& turn) {
    for (auto i = static_cast<size_t>(order.LatestBelow(area)); i < used; ++i) {
        Batch& batch = batches[i];
        if (batch.kind != run.kind || run.texture != batch.texture || batch.turn != turn) continue;
        order.Put(area, static_cast<int>(i));
        return batch;
    }
    if (used == batches.size()) batches.emplace_back();
    order.Put(area, static_cast<int>(used));
    Batch& batch = batches[used++];
    batch.kind = run.kind;
    batch.texture = run.texture.Get();
    batch.turn = turn;
    batch.quads.clear();
    return batch;
}

void Painter::State::Add(const PaintList& list, const PaintList::Run& run, const Placement& placement) {
    if (UsesTexture(run.kind) && !run.texture) return;
    const bool turned = placement.degrees != 0;
    const Vec2 offset = turned ? placement.offset : Rounded(placement.offset);
    const Rect clip = Intersection(placement.clip, Target());
    Rect area =
        RectBetween(run.bounds.Min() * placement.scale + offset, run.bounds.Max() * placement.scale + offset);
    if (turned) area = Rect{offset.x, offset.y, 0, 0}.Grown(FarthestCorner(area, offset));
    if (!area.Overlaps(clip)) return;
    const bool cut = !turned && Intersection(area, clip) != area;
    area = Intersection(area, clip);
    const Turn turn = turned ? Turn{placement.degrees, offset, clip} : Turn{};

    Batch* batch = nullptr;
    for (Quad quad : list.Quads(run)) {
        if (placement.scale != 1) Scale(quad, run.kind, placement.scale);
        quad.min += offset;
        quad.max += offset;
        if (cut) {
            const Rect left = Intersection(RectBetween(quad.min, quad.max), clip);
            if (left.width <= 0 || left.height <= 0) continue;
            Cut(quad, left.Min(), left.Max());
        }
        if (placement.opacity < 1) {
            for (uint32_t* color : {&quad.bottom_color, &quad.top_color, &quad.border_color}) {
                *color = Fade(*color, placement.opacity);
            }
        }
        if (quads == most_quads) {
            Flush();
            batch = nullptr;
        }
        if (!batch) batch = &BatchFor(run, area, turn);
        batch->quads.push_back(quad);
        ++quads;
    }
}

void Painter::State::Flush() {
    if (quads > 0) {
        glBindVertexArray(vertex_array);
        glBindBuffer(GL_TEXTURE_BUFFER, buffers[1]);
        glBufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(quads * sizeof(Quad)), nullptr, GL_STREAM_DRAW);
        size_t first = 0;
        for (size_t i = 0; i < used; ++i) {
            const std::vector<Quad>& some = batches[i].quads;
            glBufferSubData(GL_TEXTURE_BUFFER, static_cast<GLintptr>(first * sizeof(Quad)),
                            static_cast<GLsizeiptr>(some.size() * sizeof(Quad)), some.data());
            first += some.size();
        }
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_BUFFER, quad_texture);
        glActiveTexture(GL_TEXTURE0);
        glEnable(GL_BLEND);
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        first = 0;
        for (size_t i = 0; i < used; ++i) {
            DrawBatch(batches[i], first);
            first += batches[i].quads.size();
        }
    }
    counts.quads += static_cast<int>(quads);
    counts.draw_calls += static_cast<int>(used);
    quads = 0;
    used = 0;
    order.Begin(width, height);
}

void Painter::State::DrawBatch(const Batch& batch, size_t first) {
    const Program& program = programs[static_cast<size_t>(batch.kind)];
    glUseProgram(program.name);
    glUniform2f(program.to_clip, 2 / static_cast<float>(width), 2 / static_cast<float>(height));
    const float radians = batch.turn.degrees * std::numbers::pi_v<float> / 180;
    glUniform4f(program.turn, std::cos(radians), std::sin(radians), -std::sin(radians), std::cos(radians));
    glUniform2f(program.pivot, batch.turn.pivot.x, batch.turn.pivot.y);
    if (UsesTexture(batch.kind)) {
        const GpuTexture& texture = TextureUploader::Upload(*batch.texture, dead);
        glBindTexture(GL_TEXTURE_2D, texture.name);
        glUniform2f(program.texel, 1 / static_cast<float>(texture.width), 1 / static_cast<float>(texture.height));
    }
    const bool clipped = batch.turn.degrees != 0;
    if (clipped) {
        const Rect& clip = batch.turn.clip;
        glEnable(GL_SCISSOR_TEST);
        glScissor(static_cast<GLint>(clip.x), static_cast<GLint>(clip.y), static_cast<GLsizei>(clip.width),
                  static_cast<GLsizei>(clip.height));
    }
    glDrawElementsBaseVertex(GL_TRIANGLES, static_cast<GLsizei>(batch.quads.size() * 6), GL_UNSIGNED_SHORT,
                             nullptr, static_cast<GLint>(first * 4));
    if (clipped) glDisable(GL_SCISSOR_TEST);
}

Painter::Painter() : state_(std::make_unique<State>()) {}
Painter::~Painter() = default;

void Painter::Begin(int width, int height) {
    state_->width = width;
    state_->height = height;
    state_->counts = {};
    state_->order.Begin(width, height);
    glViewport(0, 0, width, height);
}

void Painter::Draw(const PaintList& list, const Placement& placement) {
    if (placement.opacity <= 0 || placement.scale <= 0) return;
    for (const PaintList::Run& run : list.Runs()) state_->Add(list, run, placement);
}

void Painter::End() {
    state_->Flush();
    state_->dead->Delete();
    state_->last_counts = state_->counts;
}

const Painter::Counts& Painter::LastFrame() const {
    return state_->last_counts;
}

}  // namespace engine
