#include "engine/render/paint_list.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/icons.h"

namespace engine {

namespace {

// What the atlas takes.
constexpr int largest_icon = 1024;

uint64_t NextRevision() {
    static uint64_t last = 0;
    return ++last;
}

Rect Union(const Rect& a, const Rect& b) {
    const Vec2 min = {std::min(a.x, b.x), std::min(a.y, b.y)};
    const Vec2 max = {std::max(a.Max().x, b.Max().x), std::max(a.Max().y, b.Max().y)};
    return RectBetween(min, max);
}

// Thousands of bars pass through here in a frame: nothing of this may be a call.
uint32_t Pack(const Color& color) {
    const auto byte = [](float value) {
        return static_cast<uint32_t>((value < 0 ? 0 : value > 1 ? 1 : value) * 255 + 0.5f);
    };
    return byte(color.r) | byte(color.g) << 8 | byte(color.b) << 16 | byte(color.a) << 24;
}
bool IsWhole(float pixels) {
    return pixels == static_cast<float>(static_cast<int>(pixels));
}

Quad BoxQuad(const Rect& area, float radius, float softness) {
    Quad quad;
    // An edge on whole pixels needs no room to fade; any other takes half a pixel on either side.
    const bool sharp =
        softness == 1 && IsWhole(area.x) && IsWhole(area.y) && IsWhole(area.width) && IsWhole(area.height);
    const Rect drawn = sharp ? area : area.Grown(softness / 2);
    quad.min = drawn.Min();
    quad.max = drawn.Max();
    quad.from = quad.min - area.Center();
    quad.to = quad.max - area.Center();
    quad.box.half = area.Size() / 2;
    quad.box.radius = std::min({radius, quad.box.half.x, quad.box.half.y});
    quad.box.softness = softness;
    return quad;
}

uint32_t PackCorners(const Corners& radii, const Rect& area) {
    const float most = std::min({area.width / 2, area.height / 2, 254.0f});
    const auto byte = [&](float radius) {
        return static_cast<uint32_t>(std::lround(std::clamp(radius, 0.0f, most)));
    };
    return byte(radii.upper_left) | byte(radii.upper_right) << 8 | byte(radii.lower_right) << 16 |
           byte(radii.lower_left) << 24;
}

}  // namespace

void PaintList::Clear() {
    quads_.clear();
    runs_.clear();
    bounds_ = {};
    revision_ = NextRevision();
}

void PaintList::Box(const Rect& area, const BoxStyle& style) {
    if (area.width <= 0 || area.height <= 0) return;
    Quad quad = BoxQuad(area, style.radius, 1);
    quad.top_color = Pack(style.top);
    quad.bottom_color = style.bottom == style.top ? quad.top_color : Pack(style.bottom);
    if (style.border.a > 0) {
        quad.border_color = Pack(style.border);
        quad.border = style.border_width;
    }
    Add(QuadKind::Box, nullptr, quad);
}

void PaintList::Box(const Rect& area, const BoxStyle& style, const Corners& radii) {
    AddShape(area, style, PackCorners(radii, area));
}

void PaintList::Ellipse(const Rect& area, const BoxStyle& style) {
    AddShape(area, style, Quad::ellipse);
}

void PaintList::AddShape(const Rect& area, const BoxStyle& style, uint32_t radii) {
    if (area.width <= 0 || area.height <= 0) return;
    Quad quad = BoxQuad(area, 0, 1);
    quad.top_color = Pack(style.top);
    quad.bottom_color = Pack(style.bottom);
    if (style.border.a > 0) {
        quad.border_color = Pack(style.border);
        quad.border = style.border_width;
    }
    quad.shape = {area.Size() / 2, radii, 0};
    Add(QuadKind::Shape, nullptr, quad);
}

// The sides of all holes, made longer, cut the area into pieces, each with one of them or with none.
void PaintList::Mask(const Rect& area, const Color& color, std::span<const MaskHole> holes) {
    std::vector<float> columns = {area.x, area.Max().x}, rows = {area.y, area.Max().y};
    const auto cut = [](std::vector<float>& lines, float low, float high) {
        for (const float line : {std::floor(low), std::ceil(high)}) {
            if (line > lines[0] && line < lines[1]) lines.push_back(line);
        }
    };
    for (const MaskHole& hole : holes) {
        cut(columns, hole.area.x, hole.area.Max().x);
        cut(rows, hole.area.y, hole.area.Max().y);
    }
    std::ranges::sort(columns);
    std::ranges::sort(rows);
    for (size_t row = 1; row < rows.size(); ++row) {
        for (size_t column = 1; column < columns.size(); ++column) {
            const Rect piece =
                RectBetween({columns[column - 1], rows[row - 1]}, {columns[column], rows[row]});
            if (piece.width <= 0 || piece.height <= 0) continue;
            const auto hole = std::ranges::find_if(
                holes, [&](const MaskHole& one) { return one.light > 0 && one.area.Overlaps(piece); });
            if (hole == holes.end()) {
                Box(piece, color);
                continue;
            }
            Quad quad;
            quad.min = piece.Min();
            quad.max = piece.Max();
            quad.from = quad.min - hole->area.Center();
            quad.to = quad.max - hole->area.Center();
            quad.top_color = quad.bottom_color = Pack(color);
            const float radius = hole->radius;
            quad.shape = {
                hole->area.Size() / 2,
                hole->is_ellipse ? Quad::ellipse : PackCorners({radius, radius, radius, radius}, hole->area),
                hole->light};
            Add(QuadKind::Shape, nullptr, quad);
        }
    }
}

void PaintList::Line(Vec2 from, Vec2 to, float width, const Color& color, float softness) {
    Quad quad;
    const Vec2 middle = (from + to) / 2;
    const Rect drawn = RectBetween({std::min(from.x, to.x), std::min(from.y, to.y)},
                                   {std::max(from.x, to.x), std::max(from.y, to.y)})
                           .Grown((width + softness) / 2);
    quad.min = drawn.Min();
    quad.max = drawn.Max();
    quad.from = quad.min - middle;
    quad.to = quad.max - middle;
    quad.bottom_color = quad.top_color = Pack(color);
    quad.box = {to - middle, width / 2, std::max(softness, 1.0f)};
    Add(QuadKind::Line, nullptr, quad);
}

void PaintList::Shadow(const Rect& area, float radius, const ShadowStyle& style) {
    if (area.width <= 0 || area.height <= 0) return;
    // Blurring reaches as far inwards as outwards, and rounds the corners.
    Quad quad = BoxQuad(area.Moved(style.offset), radius + style.blur / 2, std::max(style.blur * 2, 1.0f));
    quad.top_color = quad.bottom_color = PackColor(style.color);
    Add(QuadKind::Box, nullptr, quad);
}

void PaintList::Picture(const Ref<Texture>& texture, const Rect& area, const PictureStyle& style) {
    const float amount = std::clamp(style.amount, 0.0f, 1.0f);
    if (!texture || amount == 0 || area.width <= 0 || area.height <= 0) return;
    const Vec2 texels = {static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    Quad quad;
    quad.min = area.Min();
    quad.max = area.Max();
    quad.from = style.part.Min() * texels;
    quad.to = style.part.Max() * texels;
    quad.bottom_color = PackColor(style.tint);
    quad.top_color = style.upper_tint ? PackColor(*style.upper_tint) : quad.bottom_color;
    if (style.mirrored) std::swap(quad.from.x, quad.to.x);
    const Quad whole = quad;
    QuadKind kind = QuadKind::Picture;
    if (amount < 1) {
        const Vec2 shown = area.Size() * amount;
        switch (style.fill) {
            case Fill::LeftToRight:
                Cut(quad, quad.min, {area.x + shown.x, quad.max.y});
                break;
            case Fill::RightToLeft:
                Cut(quad, {quad.max.x - shown.x, area.y}, quad.max);
                break;
            case Fill::BottomToTop:
                Cut(quad, quad.min, {quad.max.x, area.y + shown.y});
                break;
            case Fill::TopToBottom:
                Cut(quad, {area.x, quad.max.y - shown.y}, quad.max);
                break;
            case Fill::Clockwise:
            case Fill::CounterClockwise:
                kind = QuadKind::Dial;
                quad.dial = {(quad.from + quad.to) / 2, amount, 0};
                if (style.radius * 2 + 1 >= std::min(area.width, area.height)) quad.border = style.radius;
                if (style.fill == Fill::CounterClockwise) {
                    quad.dial.start = (1 - amount) * 2 * std::numbers::pi_v<float>;
                }
                break;
        }
    }
    const float radius = std::min({style.radius, area.width / 2, area.height / 2});
    if (style.upper_tint && kind == QuadKind::Picture) {
        // Corners that nobody sees are as good as none.
        const float beyond = radius > 0 ? 0.0f : 2.0f;
        quad.border = std::max(radius, beyond);
        quad.round = {(whole.from + whole.to) / 2, area.Size() / 2 + Vec2{beyond, beyond}};
        Add(QuadKind::RoundPicture, texture.Get(), quad);
    } else if (radius > 0 && kind == QuadKind::Picture) {
        AddRounded(texture.Get(), quad, whole, radius);
    } else {
        Add(kind, texture.Get(), quad);
    }
}

// Only the rows with corners are drawn as such: all others are much cheaper without.
void PaintList::AddRounded(Texture* texture, const Quad& quad, const Quad& whole, float radius) {
    const float rows = std::ceil(radius);
    const float low = std::clamp(whole.min.y + rows, quad.min.y, quad.max.y);
    const float high = std::clamp(whole.max.y - rows, low, quad.max.y);
    const auto add = [&](float from, float to, bool has_corners) {
        if (from >= to) return;
        Quad strip = quad;
        Cut(strip, {quad.min.x, from}, {quad.max.x, to});
        if (has_corners) {
            strip.border = radius;
            strip.round = {(whole.from + whole.to) / 2, (whole.max - whole.min) / 2};
        }
        Add(has_corners ? QuadKind::RoundPicture : QuadKind::Picture, texture, strip);
    };
    add(quad.min.y, low, true);
    add(high, quad.max.y, true);
    add(low, high, false);
}

void PaintList::Icon(std::string_view name, const Rect& area, const Color& color) {
    Icon(name, area, PictureStyle{.tint = color});
}

void PaintList::Icon(std::string_view name, const Rect& area, PictureStyle style) {
    const int size = std::min(static_cast<int>(std::min(area.width, area.height)), largest_icon);
    if (size <= 0) return;
    const auto side = static_cast<float>(size);
    const Vec2 corner = area.Center() - Vec2{side, side} / 2;
    const Rect place = {std::round(corner.x), std::round(corner.y), side, side};
    const GlyphPicture& icon = Icons::Shared().Find(name, size);
    if (style.amount >= 1 && !style.mirrored && !style.upper_tint) {
        return AddGlyph(icon, place.Min(), PackColor(style.tint));
    }
    if (!icon.texture) return;
    const auto width = static_cast<float>(icon.texture->Width());
    const auto height = static_cast<float>(icon.texture->Height());
    style.part = {icon.x / width, icon.y / height, side / width, side / height};
    Picture(*icon.texture, place, style);
}

namespace {

// Bright red or blue letters would drown in dark panels: they're mixed with white until they can be read.
// Dark ones stand on a bright ground, and stay.
Color Readable(const Color& color) {
    constexpr float bright = 0.8f, enough = 0.33f, step = 0.05f;
    const auto light = [](const Color& c) {
        return 0.21f * c.r * c.r + 0.72f * c.g * c.g + 0.07f * c.b * c.b;
    };
    Color mixed = color;
    if (std::max({color.r, color.g, color.b}) < bright) return mixed;
    for (float white = step; light(mixed) < enough; white += step) {
        mixed = {color.r + (1 - color.r) * white, color.g + (1 - color.g) * white,
                 color.b + (1 - color.b) * white, color.a};
    }
    return mixed;
}

}  // namespace

void PaintList::Text(const TextBlock& text, const Rect& area, AlignX align_x, AlignY align_y) {
    const float lift = align_y == AlignY::Bottom ? 0 : align_y == AlignY::Top ? 1 : 0.5f;
    const float shift = align_x == AlignX::Left ? 0 : align_x == AlignX::Right ? 1 : 0.5f;
    const float top = area.y + text.Size().y + (area.height - text.Size().y) * lift;

    // Lines begin on whole pixels: that keeps the characters sharp.
    const auto start = [&](int index) {
        const float room = area.width - text.Lines()[index].width;
        return Vec2{std::round(area.x + room * shift), std::round(top - text.Baseline(index))};
    };
    const auto characters = [&](int index) {
        const TextBlock::Line& line = text.Lines()[index];
        return std::span(text.Characters()).subspan(line.first, line.count);
    };
    const int lines = static_cast<int>(text.Lines().size());
    if (text.Style().outline > 0) {
        constexpr Color shadow = {0.03f, 0.05f, 0.09f, 0.42f};
        const std::optional<Color>& edge = text.Style().outline_color;
        const uint32_t color = PackColor(edge.value_or(shadow));
        const Vec2 fall = {0, -std::max(1.0f, std::round(text.Style().outline))};
        for (int line = 0; line < lines; ++line) {
            const Vec2 begin = start(line);
            for (const auto& character : characters(line)) {
                const Vec2 place =
                    begin + Vec2{static_cast<float>(character.x), 0} + character.outline->offset;
                if (!edge) AddGlyph(character.outline->picture, place + fall, color);
                AddGlyph(character.outline->picture, place, color);
            }
        }
    }
    for (int line = 0; line < lines; ++line) {
        const Vec2 begin = start(line);
        for (const auto& character : characters(line)) {
            const Vec2 pen = begin + Vec2{static_cast<float>(character.x), 0};
            AddGlyph(character.glyph->picture, pen + character.glyph->offset,
                     PackColor(Readable(character.color)));
        }
    }
}

void PaintList::Text(std::string_view text, const Rect& area, const TextStyle& style, AlignX x, AlignY y) {
    Text(TextBlock(text, style, {area.width, 1}), area, x, y);
}

void PaintList::AddGlyph(const GlyphPicture& glyph, Vec2 corner, uint32_t color) {
    if (!glyph.texture) return;
    Quad quad;
    quad.from = {static_cast<float>(glyph.x), static_cast<float>(glyph.y)};
    quad.to = quad.from + Vec2{static_cast<float>(glyph.width), static_cast<float>(glyph.height)};
    quad.min = corner;
    quad.max = corner + quad.to - quad.from;
    quad.bottom_color = color;
    Add(QuadKind::Picture, glyph.texture, quad);
}

void PaintList::Add(QuadKind kind, Texture* texture, const Quad& quad) {
    const Rect bounds = RectBetween(quad.min, quad.max);
    if (runs_.empty() || runs_.back().kind != kind || runs_.back().texture != texture) {
        runs_.push_back({kind, texture, bounds, static_cast<uint32_t>(quads_.size()), 0});
    }
    Run& run = runs_.back();
    run.bounds = Union(run.bounds, bounds);
    ++run.count;
    bounds_ = quads_.empty() ? bounds : Union(bounds_, bounds);
    quads_.push_back(quad);
    revision_ = NextRevision();
}

}  // namespace engine
