#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/matrix.h"
#include "engine/math/vector.h"
#include "engine/render/glyph_atlas.h"
#include "engine/render/text_block.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"
#include "engine/render/world/shaders.h"

namespace engine {

class Camera;

// How a flat thing in the world looks.
struct SpriteStyle {
    Color color = {};
    float degrees = 0;
    // 0 covers what is behind it, 1 only adds its light.
    float glow = 0;
};

// What is to be seen of the world in this frame. All that is asked for is drawn once, by every camera or by
// the one that is named, and then forgotten. Main thread only.
class DrawQueue {
  public:
    // Where a mesh stands, and what the draw properties of its shader are there, in their order.
    struct Instance {
        Vec4 rows[3];  // of the placement
        Vec4 values[most_draw_properties];
    };
    // For thousands of the same.
    void Draw(const Ref<Mesh>& mesh, const Ref<Material>& material, std::span<const Instance> instances);

    // The values of the properties are taken over now: one set can serve any number of draws.
    void Draw(const Ref<Mesh>& mesh, const Ref<Material>& material, const Matrix& placement,
              const PropertySet& properties = {}, const Ref<Camera>& only_for = {});

    // For what looks the same in every frame, as a landscape does: as long as the camera stays, too, it costs
    // next to nothing. Its material must not change.
    void DrawStill(const Ref<Mesh>& mesh, const Ref<Material>& material, std::span<const Instance> instances);
    static Instance InstanceOf(const Material& material, const Matrix& placement,
                               const PropertySet& properties = {});

    // These lie behind each other as far as they are away, and never cover anything solid. Sizes are lengths
    // in the world. A sprite without a picture is a soft spot.
    void DrawSprite(Vec3 middle, Vec2 size, const SpriteStyle& style, const GlyphPicture& picture = {});
    void DrawLine(Vec3 from, Vec3 to, float width, const SpriteStyle& style);
    // In the plane of x and y, its middle at the origin, readable for who looks along z.
    void DrawText(const TextBlock& text, const Matrix& placement, float length_of_a_pixel);

    void Clear();

    // ---- for who draws
    struct Group {
        Ref<Mesh> mesh;
        Ref<Material> material;
        Ref<Camera> only_for;
        bool is_still = false;
        std::vector<Instance> instances;
    };
    struct Sprite {
        enum class Facing { Camera, Fixed, Line };

        Facing facing;
        Vec3 middle;
        Vec3 right;  // half sides. Camera: in the plane of the picture. Line: half its length, and its width
                     // in up.x
        Vec3 up;
        GlyphPicture picture;
        uint32_t color;
        float glow;
    };
    std::span<const Group> Groups() const { return {groups_.data(), used_groups_}; }
    std::span<const Sprite> Sprites() const { return sprites_; }

  private:
    void AddAll(const Ref<Mesh>& mesh, const Ref<Material>& material, std::span<const Instance> instances,
                bool are_still);
    Group& GroupFor(const Ref<Mesh>& mesh, const Ref<Material>& material, const Ref<Camera>& only_for,
                    bool is_still = false);

    std::vector<Group> groups_;  // those behind `used_groups_` keep their memory
    size_t used_groups_ = 0;
    size_t last_group_ = 0;
    std::vector<Sprite> sprites_;
};

}  // namespace engine
