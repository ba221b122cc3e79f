#include "engine/render/world/draw_queue.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/quad.h"
#include "engine/render/world/camera.h"

namespace engine {

namespace {

// Fades from the middle upwards and downwards, and to the sides too when it is a square.
GlyphPicture SoftPicture(int width, int height) {
    const auto from_middle = [](int at, int size) {
        return (static_cast<float>(at) + 0.5f) / static_cast<float>(size) * 2 - 1;
    };
    std::vector<uint8_t> coverage;
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const float side = width == height ? from_middle(x, width) : 0;
            const float left = std::max(0.0f, 1 - std::hypot(side, from_middle(y, height)));
            coverage.push_back(static_cast<uint8_t>(std::lround(255 * left * left * (3 - 2 * left))));
        }
    }
    return GlyphAtlas::Shared().Add(width, height, coverage);
}

const GlyphPicture& SoftSpot() {
    static const GlyphPicture picture = SoftPicture(64, 64);
    return picture;
}

// A line with soft edges, which runs along x.
const GlyphPicture& SoftLine() {
    static const GlyphPicture picture = [] {
        GlyphPicture made = SoftPicture(4, 32);
        // Away from the ends, where the neighbours in the atlas shine in.
        ++made.x;
        made.width = 2;
        return made;
    }();
    return picture;
}

Vec4 RowOf(const Matrix& matrix, size_t row) {
    return {matrix.m[row], matrix.m[row + 4], matrix.m[row + 8], matrix.m[row + 12]};
}

}  // namespace

DrawQueue::Instance DrawQueue::InstanceOf(const Material& material, const Matrix& placement,
                                          const PropertySet& properties) {
    Instance instance;
    for (size_t row = 0; row < 3; ++row) instance.rows[row] = RowOf(placement, row);
    for (size_t i = 0; i < most_draw_properties; ++i) {
        const PropertyId id = material.DrawPropertyIds()[i];
        const Vec4* value = properties.FindVector(id);
        if (!value) value = material.FindVector(id);
        instance.values[i] = value ? *value : material.GetShader().draw_properties[i].otherwise;
    }
    return instance;
}

void DrawQueue::Draw(const Ref<Mesh>& mesh, const Ref<Material>& material, const Matrix& placement,
                     const PropertySet& properties, const Ref<Camera>& only_for) {
    if (!mesh || !material) return;
    GroupFor(mesh, material, only_for).instances.push_back(InstanceOf(*material, placement, properties));
}

void DrawQueue::Draw(const Ref<Mesh>& mesh, const Ref<Material>& material,
                     std::span<const Instance> instances) {
    AddAll(mesh, material, instances, false);
}

void DrawQueue::DrawStill(const Ref<Mesh>& mesh, const Ref<Material>& material,
                          std::span<const Instance> instances) {
    AddAll(mesh, material, instances, true);
}

void DrawQueue::AddAll(const Ref<Mesh>& mesh, const Ref<Material>& material,
                       std::span<const Instance> instances, bool are_still) {
    if (!mesh || !material || instances.empty()) return;
    std::vector<Instance>& queued = GroupFor(mesh, material, {}, are_still).instances;
    queued.insert(queued.end(), instances.begin(), instances.end());
}

DrawQueue::Group& DrawQueue::GroupFor(const Ref<Mesh>& mesh, const Ref<Material>& material,
                                      const Ref<Camera>& only_for, bool is_still) {
    const auto fits = [&](const Group& group) {
        return group.mesh == mesh && group.material == material && group.only_for == only_for &&
               group.is_still == is_still;
    };
    // Mostly the same thing is drawn again and again.
    if (last_group_ < used_groups_ && fits(groups_[last_group_])) return groups_[last_group_];
    last_group_ = 0;
    while (last_group_ < used_groups_ && !fits(groups_[last_group_])) ++last_group_;
    if (last_group_ == used_groups_) {
        if (used_groups_ == groups_.size()) groups_.emplace_back();
        ++used_groups_;
        Group& group = groups_[last_group_];
        group.mesh = mesh;
        group.material = material;
        group.only_for = only_for;
        group.is_still = is_still;
        group.instances.clear();
    }
    return groups_[last_group_];
}

void DrawQueue::DrawSprite(Vec3 middle, Vec2 size, const SpriteStyle& style, const GlyphPicture& picture) {
    const float angle = style.degrees * std::numbers::pi_v<float> / 180;
    const Vec3 right = Vec3(std::cos(angle), std::sin(angle)) * (size.x / 2);
    const Vec3 up = Vec3(-std::sin(angle), std::cos(angle)) * (size.y / 2);
    sprites_.push_back({Sprite::Facing::Camera, middle, right, up, picture.texture ? picture : SoftSpot(),
                        PackColor(style.color), style.glow});
}

void DrawQueue::DrawLine(Vec3 from, Vec3 to, float width, const SpriteStyle& style) {
    sprites_.push_back({Sprite::Facing::Line,
                        (from + to) / 2,
                        (to - from) / 2,
                        {width / 2, 0, 0},
                        SoftLine(),
                        PackColor(style.color),
                        style.glow});
}

void DrawQueue::DrawText(const TextBlock& text, const Matrix& placement, float length_of_a_pixel) {
    const float top = text.Size().y / 2;
    for (int line = 0; line < static_cast<int>(text.Lines().size()); ++line) {
        const TextBlock::Line& shown = text.Lines()[line];
        const Vec2 begin = {-shown.width / 2, top - text.Baseline(line)};
        for (int i = shown.first; i < shown.first + shown.count; ++i) {
            const TextBlock::Character& character = text.Characters()[i];
            const GlyphPicture& picture = character.glyph->picture;
            if (!picture.texture) continue;
            const Vec2 half = Vec2{static_cast<float>(picture.width), static_cast<float>(picture.height)} / 2;
            const Vec2 middle =
                begin + Vec2{static_cast<float>(character.x), 0} + character.glyph->offset + half;
            sprites_.push_back({Sprite::Facing::Fixed, placement.Point(Vec3(middle * length_of_a_pixel)),
                                placement.Direction({half.x * length_of_a_pixel, 0, 0}),
                                placement.Direction({0, half.y * length_of_a_pixel, 0}), picture,
                                PackColor(character.color), 0});
        }
    }
}

void DrawQueue::Clear() {
    used_groups_ = 0;
    sprites_.clear();
}

}  // namespace engine
