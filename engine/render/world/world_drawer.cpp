/*
 * Draws queued meshes and sprites with OpenGL. `Draw` sets the state in `Begin`, gives each
 * program the view in `Use`, then draws what stands still, what moves and last the sprites, and
 * tidies up in `End`. What stands still is kept as a picture with depths and copied while view,
 * background and groups stay the same. Groups go out instanced and sprites as quads, both through
 * texel buffers that the vertex programs read by index. The driver's `dead` list takes names to
 * delete and also tells which driver a mesh or picture was made for.
 */
#include "engine/render/world/world_drawer.h"

#include <algorithm>
#include <cstring>

#include "engine/core/text.h"
#include "engine/render/gl.h"
#include "engine/render/world/world_picture.h"

namespace engine {

struct GpuMesh {
    std::shared_ptr<DeadNames> dead;
    GLuint vertex_array = 0;
    GLuint vertices = 0;
    GLuint corners = 0;

    GpuMesh(std::shared_ptr<DeadNames> dead, const Mesh& mesh);
    GpuMesh(const GpuMesh&) = delete;
    // Names are only handed over here; `End` and the driver's destructor call `Delete` on the
    // list.
    ~GpuMesh() {
        dead->Add(glDeleteVertexArrays, vertex_array);
        dead->Add(glDeleteBuffers, vertices);
        dead->Add(glDeleteBuffers, corners);
    }
};

// The vertex array remembers the attribute layout and the element buffer that are set while it is
// bound. So it's bound first, and DrawGroup needs to bind nothing else of the mesh.
GpuMesh::GpuMesh(std::shared_ptr<DeadNames> dead, const Mesh& mesh) : dead(std::move(dead)) {
    glGenVertexArrays(1, &vertex_array);
    glBindVertexArray(vertex_array);
    glGenBuffers(1, &vertices);
    glBindBuffer(GL_ARRAY_BUFFER, vertices);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Vertices().size() * sizeof(Vertex)),
                 mesh.Vertices().data(), GL_STATIC_DRAW);
    glGenBuffers(1, &corners);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(mesh.Corners().size() * sizeof(uint16_t)),
                 mesh.Corners().data(), GL_STATIC_DRAW);

    const auto at = [](size_t offset) { return reinterpret_cast<const void*>(offset); };
    // The first numbers are the locations in vertex_start; both have to change together.
    glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, position)));
    glVertexAttribPointer(1, 3, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, normal)));
    glVertexAttribPointer(2, 2, GL_FLOAT, GL_FALSE, sizeof(Vertex), at(offsetof(Vertex, texture)));
    glVertexAttribPointer(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, sizeof(Vertex), at(offsetof(Vertex, color)));
    glVertexAttribIPointer(4, 1, GL_INT, sizeof(Vertex), at(offsetof(Vertex, bone)));
    for (GLuint i = 0; i < 5; ++i) glEnableVertexAttribArray(i);
}

// What is seen of all that stands still, with its depths.
struct StillWorld {
    std::unique_ptr<GpuTexture> picture;
    Matrix to_picture;
    Color background;
    std::vector<DrawQueue::Group> groups;
};

namespace {

// Before the vertex programs of shaders.cpp.
constexpr std::string_view vertex_start = R"(#version 430 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 texture_place;
layout(location = 3) in vec4 color;
layout(location = 4) in int bone;
uniform samplerBuffer instances;
uniform mat4 world_to_picture;

vec4 row(int index) { return texelFetch(instances, gl_InstanceID * 6 + index); }
vec4 value(int index) { return texelFetch(instances, gl_InstanceID * 6 + 3 + index); }
vec3 to_world(vec3 place) { return vec4(place, 1) * mat3x4(row(0), row(1), row(2)); }
vec3 turned(vec3 direction) { return normalize(vec4(direction, 0) * mat3x4(row(0), row(1), row(2))); }
void place_vertex(vec3 world) { gl_Position = world_to_picture * vec4(world, 1); }

// How the vertex's bone has moved in the frame that value(0) names. The table has three texels for each bone,
// the rows of its matrix, bone after bone and frame after frame.
uniform sampler2D _GPUSkinning_TextureMatrix;
uniform vec4 _GPUSkinning_TextureSize_NumPixelsPerFrame;

vec4 baked(int index) {
    int width = int(_GPUSkinning_TextureSize_NumPixelsPerFrame.x);
    return texelFetch(_GPUSkinning_TextureMatrix, ivec2(index % width, index / width), 0);
}
mat3x4 baked_bone() {
    vec4 frame = value(0);
    int first = int(frame.y) + int(frame.x) * int(_GPUSkinning_TextureSize_NumPixelsPerFrame.z) + bone * 3;
    return mat3x4(baked(first), baked(first + 1), baked(first + 2));
}
)";

// One fixed sun, and light from the sky and the ground.
constexpr std::string_view fragment_start = R"(#version 430 core
uniform float seconds;

vec3 light(vec3 facing) {
    vec3 normal = normalize(facing);
    vec3 around = mix(vec3(0.42, 0.44, 0.52), vec3(0.66, 0.70, 0.78), normal.y * 0.5 + 0.5);
    return around + vec3(0.50, 0.46, 0.38) * max(dot(normal, normalize(vec3(-0.45, 0.8, -0.4))), 0);
}
)";

// There are no vertex attributes: the vertex number leads to the sprite's four texels and to the
// corner. Vertex 6 reads from texel 4, the second sprite, and is corner (0, 1), the upper left.
// Texels are read as whole numbers, so that the packed color keeps its bits. The tint is
// multiplied by its alpha beforehand; with a glow of 1 its own alpha becomes 0, and blending then
// adds it to what lies beneath.
constexpr std::string_view sprite_vertex = R"(#version 430 core
uniform usamplerBuffer sprites;
uniform mat4 world_to_picture;
uniform vec2 texel;
out vec4 tint;
out vec2 at;

void main() {
    int first = gl_VertexID / 4 * 4;
    uvec4 colors = texelFetch(sprites, first);
    vec4 origin = uintBitsToFloat(colors);
    vec4 right = uintBitsToFloat(texelFetch(sprites, first + 1));
    vec4 up = uintBitsToFloat(texelFetch(sprites, first + 2));
    vec4 range = uintBitsToFloat(texelFetch(sprites, first + 3));
    vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1 & 1);
    at = mix(range.xy, range.zw, corner) * texel;
    vec4 straight = unpackUnorm4x8(colors.w);
    tint = vec4(straight.rgb, 1 - right.w) * straight.a;
    gl_Position = world_to_picture * vec4(origin.xyz + right.xyz * corner.x + up.xyz * corner.y, 1);
}
)";

constexpr std::string_view sprite_fragment = R"(#version 430 core
uniform sampler2D picture;
in vec4 tint;
in vec2 at;
out vec4 pixel;

void main() {
    pixel = tint * texture(picture, at).a;
}
)";

// As the vertex program above reads it.
struct SpriteQuad {
    Vec3 origin;
    uint32_t color;
    Vec3 right;
    float glow;
    Vec3 up;
    float unused = 0;
    Vec2 from;  // texels
    Vec2 to;
};
// Four texels of 16 bytes, as many as the vertex program steps over for each sprite.
static_assert(sizeof(SpriteQuad) == 64);

// What fits into one filling of the buffer; DrawGroup splits larger groups. An instance has to be
// six texels, 96 bytes: three rows of its place and three values, as `row` and `value` count them.
constexpr size_t most_instances = TexelBuffer::most_bytes / sizeof(DrawQueue::Instance);
constexpr size_t most_sprites = TexelBuffer::most_bytes / sizeof(SpriteQuad);

struct Program {
    struct Property {
        PropertyId id;
        GLint location;
        GLint unit;  // of a texture, else -1
    };

    // A plain number that isn't freed with its Program: the driver's vector may move its entries
    // while it grows, and ~Driver deletes the names.
    GLuint name;
    GLint world_to_picture;
    GLint seconds;
    std::vector<Property> properties;  // from the material

    explicit Program(const Shader& shader);
};

// `name` is declared first and therefore made first; the two locations are asked of it. The rest
// looks through the uniforms that are active in the linked program and keeps those the material
// has to fill.
Program::Program(const Shader& shader)
    : name(MakeProgram(Concat(vertex_start, shader.vertex), Concat(fragment_start, shader.fragment))),
      world_to_picture(glGetUniformLocation(name, "world_to_picture")),
      seconds(glGetUniformLocation(name, "seconds")) {
    glUseProgram(name);
    glUniform1i(glGetUniformLocation(name, "instances"), 0);
    GLint count = 0;
    glGetProgramiv(name, GL_ACTIVE_UNIFORMS, &count);
    // Unit 0 belongs to the instances, so a program with two textures uses 1 and 2.
    GLint unit = 1;
    for (GLint i = 0; i < count; ++i) {
        char uniform[128] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(name, static_cast<GLuint>(i), sizeof uniform, nullptr, &size, &type, uniform);
        if (uniform[0] != '_') continue;
        Property property = {PropertyIdOf(uniform), glGetUniformLocation(name, uniform), -1};
        if (type == GL_SAMPLER_2D) {
            property.unit = unit++;
            glUniform1i(property.location, property.unit);
        }
        properties.push_back(property);
    }
}

void Clear(const Eye& eye) {
    // glClear leaves depths alone while the mask is off, and DrawGroups ends with it off.
    glDepthMask(GL_TRUE);
    glClearColor(eye.background.r, eye.background.g, eye.background.b, 1);
    glClear(GL_DEPTH_BUFFER_BIT | GL_COLOR_BUFFER_BIT);
}

// `right` and `up` reach from the middle to the sides, so the quad starts at the middle less both
// and spans twice each. Middle (0, 0, 0), right (1, 0, 0) and up (0, 2, 0) give origin (-1, -2, 0)
// and sides of 2 and 4. Facing the camera, both turn with the eye; a line keeps its `right` in the
// world and takes half its width from `up.x`.
SpriteQuad QuadOf(const DrawQueue::Sprite& sprite, const Eye& eye) {
    Vec3 right = sprite.right;
    Vec3 up = sprite.up;
    if (sprite.facing == DrawQueue::Sprite::Facing::Camera) {
        right = eye.rotation * right;
        up = eye.rotation * up;
    } else if (sprite.facing == DrawQueue::Sprite::Facing::Line) {
        // The broad side of a line is always turned to the eye.
        up = Normalized(Cross(sprite.middle - eye.place, right)) * sprite.up.x;
    }
    const GlyphPicture& picture = sprite.picture;
    const Vec2 from = {static_cast<float>(picture.x), static_cast<float>(picture.y)};
    const Vec2 to = from + Vec2{static_cast<float>(picture.width), static_cast<float>(picture.height)};
    return {sprite.middle - right - up, sprite.color, right * 2, sprite.glow, up * 2, 0, from, to};
}

}  // namespace

struct WorldDrawer::Driver {
    std::shared_ptr<DeadNames> dead = DeadNames::Current();
    std::vector<Program> programs;  // in the order of AllShaders()
    TexelBuffer instances{GL_RGBA32F};
    TexelBuffer sprites{GL_RGBA32UI};
    GLuint sprite_program = MakeProgram(sprite_vertex, sprite_fragment);
    GLuint sprite_vertices = 0;
    GLuint sprite_corners = 0;
    Texture white{Image(1, 1, {255, 255, 255, 255})};

    StillWorld still;  // what the first camera sees
    std::unique_ptr<GpuTexture> smaller;

    Driver() {
        for (const Shader& shader : AllShaders()) programs.emplace_back(shader);
        glUseProgram(sprite_program);
        glUniform1i(glGetUniformLocation(sprite_program, "sprites"), 0);
        glUniform1i(glGetUniformLocation(sprite_program, "picture"), 1);
        glGenVertexArrays(1, &sprite_vertices);
        glBindVertexArray(sprite_vertices);
        // Made while the vertex array is bound, so that the array keeps the corners; DrawSprites
        // binds only the array.
        sprite_corners = MakeQuadCorners(most_sprites);
    }
    ~Driver() {
        for (const Program& program : programs) glDeleteProgram(program.name);
        glDeleteProgram(sprite_program);
        glDeleteVertexArrays(1, &sprite_vertices);
        glDeleteBuffers(1, &sprite_corners);
        // Dropped by hand, since members go only after this body, when `Delete` has already run.
        still.picture.reset();
        smaller.reset();
        dead->Delete();
    }

    void UseMaterial(const Program& program, const Material& material);
};

// Looks for what the program wants to know; textures that are not there are white.
void WorldDrawer::Driver::UseMaterial(const Program& program, const Material& material) {
    glUseProgram(program.name);
    for (const Program::Property& property : program.properties) {
        if (property.unit >= 0) {
            Texture* texture = material.FindTexture(property.id);
            glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(property.unit));
            const GpuTexture& uploaded = TextureUploader::Upload(texture ? *texture : white, dead);
            glBindTexture(GL_TEXTURE_2D, uploaded.name);
        } else if (const Vec4* value = material.FindVector(property.id)) {
            glUniform4f(property.location, value->x, value->y, value->z, value->w);
        }
    }
}

WorldDrawer::WorldDrawer() : driver_(std::make_unique<Driver>()) {}
// Defined here because Driver is complete only in this file, and unique_ptr needs that to delete
// it.
WorldDrawer::~WorldDrawer() = default;

// Sets what all draws share. The counters start anew here, so they hold the sum over all cameras
// of one `Draw`.
void WorldDrawer::Begin(int width, int height) {
    instances_ = 0;
    draw_calls_ = 0;
    glViewport(0, 0, width, height);
    glEnable(GL_DEPTH_TEST);
    glEnable(GL_CULL_FACE);
    glFrontFace(GL_CW);
    glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

void WorldDrawer::End() {
    glDepthMask(GL_TRUE);
    glDisable(GL_CULL_FACE);
    glDisable(GL_DEPTH_TEST);
    glClearColor(0, 0, 0, 1);
    driver_->dead->Delete();
}

// GL keeps uniform values per program and glUniform reaches only the one in use, so all programs
// are gone through once for each eye. DrawGroup can then switch between them without setting the
// view again.
void WorldDrawer::Use(const Eye& eye, float seconds) {
    const Matrix to_picture = eye.WorldToPicture();
    for (const Program& program : driver_->programs) {
        glUseProgram(program.name);
        glUniformMatrix4fv(program.world_to_picture, 1, GL_FALSE, to_picture.m.data());
        glUniform1f(program.seconds, seconds);
    }
}

// Draws at a reduced size into its own framebuffer, then enlarges the result into the one that was
// bound. The inner `Draw` gets the default sharpness of 1 and so doesn't come back here.
void WorldDrawer::DrawSmaller(const DrawQueue& queue, std::span<Camera* const> cameras, int width, int height,
                              float seconds, float sharpness) {
    const auto size = [sharpness](int whole) {
        return std::max(1, static_cast<int>(static_cast<float>(whole) * sharpness));
    };
    const int small_width = size(width), small_height = size(height);
    std::unique_ptr<GpuTexture>& smaller = driver_->smaller;
    if (!smaller || smaller->width != small_width || smaller->height != small_height)
        smaller = std::make_unique<GpuTexture>(driver_->dead, small_width, small_height);
    GLint target = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
    const GLuint drawn = smaller->DepthFramebuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, drawn);
    Draw(queue, cameras, small_width, small_height, seconds);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(target));
    // Colors only: the target's depths stay as they were, since GL refuses to copy depths with
    // GL_LINEAR.
    glBlitFramebuffer(0, 0, small_width, small_height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_LINEAR);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(target));
}

void WorldDrawer::Draw(const DrawQueue& queue, std::span<Camera* const> cameras, int width, int height,
                       float seconds, float sharpness) {
    if (sharpness < 1) return DrawSmaller(queue, cameras, width, height, seconds, sharpness);
    Begin(width, height);
    for (size_t i = 0; i < cameras.size(); ++i) {
        Eye eye = cameras[i]->Sight();
        eye.picture = {static_cast<float>(width), static_cast<float>(height)};
        Use(eye, seconds);
        // The first camera fills the whole framebuffer. Each later one clears depths only, so it
        // draws on top of the earlier pictures and isn't hidden by their things.
        if (i == 0) {
            DrawStill(queue, eye, cameras[i], driver_->still);
        } else {
            glDepthMask(GL_TRUE);
            glClear(GL_DEPTH_BUFFER_BIT);
            DrawGroups(queue, cameras[i], true);
        }
        DrawGroups(queue, cameras[i], false);
        DrawSprites(queue.Sprites(), eye);
    }
    End();
}

void WorldDrawer::Draw(WorldPicture& picture, float seconds) {
    Texture& shown = picture.Shown();
    glBindFramebuffer(GL_FRAMEBUFFER, TextureUploader::DrawOver(shown, driver_->dead).DepthFramebuffer());
    Begin(shown.Width(), shown.Height());
    Use(picture.eye, seconds);
    // The first drawing makes only an empty record, the second can fill it in DrawStill, and from
    // the third on an unchanged still part is just copied.
    if (picture.still_) {
        DrawStill(picture.world, picture.eye, nullptr, *picture.still_);
    } else {
        // Most pictures are drawn only once, so nothing is kept for the next time yet.
        picture.still_ = std::make_shared<StillWorld>();
        Clear(picture.eye);
        // A null camera leaves out the groups that are meant for a certain camera.
        DrawGroups(picture.world, nullptr, true);
    }
    DrawGroups(picture.world, nullptr, false);
    DrawSprites(picture.world.Sprites(), picture.eye);
    End();
    picture.world.Clear();
}

// Goes through the queue once for each pass, keeping the queue's order within a pass. It ends with
// blending on and depth writes off, and DrawSprites relies on both.
void WorldDrawer::DrawGroups(const DrawQueue& queue, const Camera* camera, bool still) {
    for (const Pass pass : {Pass::Solid, Pass::Ground}) {
        // Ground things are tested against depths but don't write them, so those that overlap
        // don't hide each other.
        glDepthMask(pass == Pass::Solid);
        (pass == Pass::Solid ? glDisable : glEnable)(GL_BLEND);
        for (const DrawQueue::Group& group : queue.Groups()) {
            if (group.is_still != still || !group.mesh || !group.material) continue;
            if (group.material->GetShader().pass != pass) continue;
            if (group.only_for && group.only_for != camera) continue;
            DrawGroup(group);
        }
    }
}

// Draws the still groups only when something differs from the last time, then copies the kept
// picture into the bound framebuffer. Without still groups there is nothing to copy and clearing
// is enough.
void WorldDrawer::DrawStill(const DrawQueue& queue, const Eye& eye, const Camera* camera, StillWorld& last) {
    std::vector<const DrawQueue::Group*> groups;
    for (const DrawQueue::Group& group : queue.Groups()) {
        if (group.is_still) groups.push_back(&group);
    }
    if (groups.empty()) return Clear(eye);

    const Matrix to_picture = eye.WorldToPicture();
    // Sizes are compared first, so memcmp never reads past the shorter list. It compares bytes, so
    // even -0 in place of 0 counts as a change.
    const auto is_same = [](const DrawQueue::Group& a, const DrawQueue::Group* now) {
        const DrawQueue::Group& b = *now;
        return a.mesh == b.mesh && a.material == b.material && a.instances.size() == b.instances.size() &&
               std::memcmp(a.instances.data(), b.instances.data(),
                           a.instances.size() * sizeof(DrawQueue::Instance)) == 0;
    };
    GLint target = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &target);
    const auto width = static_cast<int>(eye.picture.x), height = static_cast<int>(eye.picture.y);
    // Besides a new size, another driver calls for a new picture: a WorldPicture keeps its record,
    // and GL names made for one driver aren't used by the next.
    if (!last.picture || last.picture->dead != driver_->dead || last.picture->width != width ||
        last.picture->height != height) {
        // A new record has no groups. As `groups` isn't empty here, the comparison below fails and
        // the picture gets drawn.
        last = {.picture = std::make_unique<GpuTexture>(driver_->dead, width, height)};
    }
    const GLuint kept = last.picture->DepthFramebuffer();
    if (last.to_picture.m != to_picture.m || last.background != eye.background ||
        !std::ranges::equal(last.groups, groups, is_same)) {
        glBindFramebuffer(GL_FRAMEBUFFER, kept);
        Clear(eye);
        DrawGroups(queue, camera, true);
        last.to_picture = to_picture;
        last.background = eye.background;
        last.groups.clear();
        // Copies, since the queue may be emptied before the next comparison.
        for (const DrawQueue::Group* group : groups) last.groups.push_back(*group);
    }
    glBindFramebuffer(GL_READ_FRAMEBUFFER, kept);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, static_cast<GLuint>(target));
    // Depths come along so that moving things drawn afterwards vanish behind still ones. GL copies
    // depths only with GL_NEAREST.
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT,
                      GL_NEAREST);
    glBindFramebuffer(GL_FRAMEBUFFER, static_cast<GLuint>(target));
}

void WorldDrawer::DrawGroup(const DrawQueue::Group& group) {
    Mesh& mesh = *group.mesh;
    if (!mesh.gpu_ || mesh.gpu_->dead != driver_->dead)
        mesh.gpu_ = std::make_shared<GpuMesh>(driver_->dead, mesh);
    // The shader lies in the table of AllShaders, and the programs were made in the same order, so
    // its distance from the table's start is the index.
    const auto shader = static_cast<size_t>(&group.material->GetShader() - AllShaders().data());
    driver_->UseMaterial(driver_->programs[shader], *group.material);
    glBindVertexArray(mesh.gpu_->vertex_array);
    std::span<const DrawQueue::Instance> left = group.instances;
    // One call for each filling of the buffer. If 100 fitted, 250 instances would take calls of
    // 100, 100 and 50; gl_InstanceID starts at 0 in each, as the buffer does.
    while (!left.empty()) {
        const auto some = left.first(std::min(left.size(), most_instances));
        left = left.subspan(some.size());
        driver_->instances.Fill(some.data(), some.size_bytes());
        driver_->instances.Use(GL_TEXTURE0);
        glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(mesh.Corners().size()), GL_UNSIGNED_SHORT,
                                nullptr, static_cast<GLsizei>(some.size()));
        instances_ += static_cast<int>(some.size());
        ++draw_calls_;
    }
}

void WorldDrawer::DrawSprites(std::span<const DrawQueue::Sprite> sprites, const Eye& eye) {
    if (sprites.empty()) return;
    const Vec3 forward = eye.Forward();
    // The farthest first; what is equally far keeps its order.
    std::vector<std::pair<float, uint32_t>> by_depth;
    by_depth.reserve(sprites.size());
    for (const DrawQueue::Sprite& sprite : sprites) {
        const float depth = Dot(sprite.middle - eye.place, forward);
        // Negated, so that sorting upwards puts the farthest first; the index decides ties. Depths
        // 5, 9, 5 give the order 1, 0, 2.
        by_depth.emplace_back(-depth, static_cast<uint32_t>(by_depth.size()));
    }
    std::sort(by_depth.begin(), by_depth.end());

    glDisable(GL_CULL_FACE);
    glUseProgram(driver_->sprite_program);
    const Matrix to_picture = eye.WorldToPicture();
    glUniformMatrix4fv(glGetUniformLocation(driver_->sprite_program, "world_to_picture"), 1, GL_FALSE,
                       to_picture.m.data());
    glBindVertexArray(driver_->sprite_vertices);
    std::vector<SpriteQuad> quads;
    // Each turn draws one run of neighbours with the same texture, so textures A, A, B, A take
    // three calls; joining the last A to the first would break the depth order. The inner loop
    // takes at least one sprite, so this one ends.
    for (size_t i = 0; i < by_depth.size();) {
        Texture* texture = sprites[by_depth[i].second].picture.texture;
        quads.clear();
        for (; i < by_depth.size() && quads.size() < most_sprites; ++i) {
            const DrawQueue::Sprite& sprite = sprites[by_depth[i].second];
            if (sprite.picture.texture != texture) break;
            quads.push_back(QuadOf(sprite, eye));
        }
        const GpuTexture& picture = TextureUploader::Upload(*texture, driver_->dead);
        glActiveTexture(GL_TEXTURE1);
        glBindTexture(GL_TEXTURE_2D, picture.name);
        glUniform2f(glGetUniformLocation(driver_->sprite_program, "texel"),
                    1 / static_cast<float>(picture.width), 1 / static_cast<float>(picture.height));
        driver_->sprites.Fill(quads.data(), quads.size() * sizeof(SpriteQuad));
        driver_->sprites.Use(GL_TEXTURE0);
        glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(quads.size() * 6), GL_UNSIGNED_SHORT, nullptr);
        ++draw_calls_;
    }
    glEnable(GL_CULL_FACE);
}

}  // namespace engine
