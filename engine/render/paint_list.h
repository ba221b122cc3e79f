#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/vector.h"
#include "engine/render/quad.h"
#include "engine/render/text_block.h"
#include "engine/render/texture.h"

namespace engine {

struct BoxStyle {
    Color top = {};
    Color bottom = {};
    float radius = 0;  // half the smaller side makes a circle
    Color border = {0, 0, 0, 0};
    float border_width = 1;
};

// Radii, where they differ: those of a speech bubble.
struct Corners {
    float upper_left = 0;
    float upper_right = 0;
    float lower_right = 0;
    float lower_left = 0;
};

struct ShadowStyle {
    Vec2 offset = {0, -8};
    float blur = 24;  // how far it reaches out
    Color color = {0, 0, 0, 0.5f};
};

enum class Fill { LeftToRight, RightToLeft, BottomToTop, TopToBottom, Clockwise, CounterClockwise };

struct PictureStyle {
    Color tint = {};
    std::optional<Color> upper_tint = {};  // fades into the other on its way down
    Rect part = {0, 0, 1, 1};              // of the texture
    float amount = 1;                      // how much of it is shown
    Fill fill = Fill::LeftToRight;
    float radius = 0;  // of the corners; of a part that turns only half of its size counts, a circle
    bool mirrored = false;
};

// Where a mask lets see what is behind it.
struct MaskHole {
    Rect area;
    float radius = 0;
    bool is_ellipse = false;
    float light = 1;  // how much of it: 1 is all
};

enum class AlignX { Left, Center, Right };
enum class AlignY { Bottom, Middle, Top };

// Boxes, pictures and texts that are put together once and drawn as often as they are needed: the look of one
// widget. What comes later covers what came before. Pixels, y up; from where is up to the painter.
// Making one needs no display.
class PaintList : public Referable {
  public:
    void Clear();

    void Box(const Rect& area, const BoxStyle& style);
    void Box(const Rect& area, const Color& color, float radius = 0) { Box(area, {color, color, radius}); }
    void Box(const Rect& area, const BoxStyle& style, const Corners& radii);
    void Ellipse(const Rect& area, const BoxStyle& style);
    // Darkens all but some places, which don't overlap. A border or a glow around them comes after it.
    void Mask(const Rect& area, const Color& color, std::span<const MaskHole> holes);
    // With round ends. A softness above 1 makes a glow: so many pixels wide is its edge.
    void Line(Vec2 from, Vec2 to, float width, const Color& color, float softness = 1);
    // Of a box with this area; goes before it.
    void Shadow(const Rect& area, float radius, const ShadowStyle& style = {});
    void Picture(const Ref<Texture>& texture, const Rect& area, const PictureStyle& style = {});
    // In the middle of the area, as large as it allows.
    void Icon(std::string_view name, const Rect& area, const Color& color);
    // The same, or a part of it; the part of the texture is the icon's own.
    void Icon(std::string_view name, const Rect& area, PictureStyle style);
    void Text(const TextBlock& text, const Rect& area, AlignX x = AlignX::Left, AlignY y = AlignY::Middle);
    // On one line, with an ellipsis when the area is too narrow.
    void Text(std::string_view text, const Rect& area, const TextStyle& style, AlignX x = AlignX::Left,
              AlignY y = AlignY::Middle);

    bool Empty() const { return quads_.empty(); }
    // What it touches.
    const Rect& Bounds() const { return bounds_; }
    // A number for this content: no other list, and no other content of this one, has the same.
    uint64_t Revision() const { return revision_; }

    // Quads that are drawn in one go.
    struct Run {
        QuadKind kind;
        Ref<Texture> texture;
        Rect bounds;
        uint32_t first;
        uint32_t count;
    };
    std::span<const Run> Runs() const { return runs_; }
    std::span<const Quad> Quads(const Run& run) const { return {&quads_[run.first], run.count}; }

  private:
    void Add(QuadKind kind, Texture* texture, const Quad& quad);
    void AddShape(const Rect& area, const BoxStyle& style, uint32_t radii);
    void AddRounded(Texture* texture, const Quad& quad, const Quad& whole, float radius);
    void AddGlyph(const GlyphPicture& glyph, Vec2 corner, uint32_t color);

    std::vector<Quad> quads_;
    std::vector<Run> runs_;
    Rect bounds_;
    uint64_t revision_ = 0;
};

}  // namespace engine
