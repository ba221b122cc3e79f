#include "engine/render/painter.h"

#include <algorithm>
#include <cmath>

#include "engine/core/log.h"

namespace engine {

namespace {

uint32_t Faded(uint32_t color, float opacity) {
    const auto alpha = static_cast<uint32_t>(std::lround(static_cast<float>(color >> 24) * opacity));
    return (color & 0xFFFFFF) | alpha << 24;
}

void Fade(Quad& quad, float opacity) {
    for (uint32_t* color : {&quad.bottom_color, &quad.top_color, &quad.border_color}) {
        *color = Faded(*color, opacity);
    }
}

// Without a picture.
bool IsShape(QuadKind kind) {
    return kind == QuadKind::Box || kind == QuadKind::Shape || kind == QuadKind::Line;
}

uint32_t ScaledBytes(uint32_t bytes, float scale) {
    uint32_t scaled = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const float byte = static_cast<float>(bytes >> shift & 255) * scale;
        scaled |= static_cast<uint32_t>(std::lround(std::min(byte, 254.0f))) << shift;
    }
    return scaled;
}

void Scale(Quad& quad, QuadKind kind, float scale) {
    quad.min = quad.min * scale;
    quad.max = quad.max * scale;
    if (kind == QuadKind::RoundPicture) {
        quad.border *= scale;
        quad.round.half = quad.round.half * scale;
    }
    if (kind == QuadKind::Dial) quad.border *= scale;
    if (!IsShape(kind)) return;
    quad.from = quad.from * scale;
    quad.to = quad.to * scale;
    quad.border *= scale;
    quad.box.half = quad.box.half * scale;
    if (kind == QuadKind::Shape) {
        if (quad.shape.radii != Quad::ellipse) quad.shape.radii = ScaledBytes(quad.shape.radii, scale);
        return;
    }
    quad.box.radius *= scale;
    if (quad.box.softness > 1) quad.box.softness *= scale;
}

Vec2 Rounded(Vec2 v) {
    return {std::round(v.x), std::round(v.y)};
}

bool IsEmpty(const Rect& area) {
    return area.width <= 0 || area.height <= 0;
}

// Where a part of a list comes to. Of a turned one, all that it might touch.
Rect Placed(const Rect& bounds, const Placement& placement) {
    const Vec2 min = bounds.Min() * placement.scale;
    const Vec2 max = bounds.Max() * placement.scale;
    if (placement.degrees == 0) return RectBetween(min, max).Moved(placement.offset);
    const Vec2 farthest = {std::max(std::abs(min.x), std::abs(max.x)),
                           std::max(std::abs(min.y), std::abs(max.y))};
    return Rect{placement.offset.x, placement.offset.y, 0, 0}.Grown(Length(farthest) + 1);
}

// Where a list begins with a box that hides all behind it.
Rect SolidPart(const PaintList& list, const Placement& placement) {
    const PaintList::Run& run = list.Runs().front();
    const Quad& quad = list.Quads(run).front();
    const uint32_t least = std::min(quad.bottom_color >> 24, quad.top_color >> 24);
    if (run.kind != QuadKind::Box || quad.box.radius > 0 || quad.border > 0 || least < 255) return {};
    if (placement.opacity < 1 || placement.degrees != 0) return {};
    const Vec2 middle = quad.min - quad.from;
    const Rect box = Placed(RectBetween(middle - quad.box.half, middle + quad.box.half), placement);
    const Vec2 min = box.Min(), max = box.Max();
    // Pixels at its edge may be half covered.
    return RectBetween({std::ceil(min.x), std::ceil(min.y)}, {std::floor(max.x), std::floor(max.y)});
}

bool IsWithin(const Rect& inner, const Rect& outer) {
    return inner.x >= outer.x && inner.y >= outer.y && inner.Max().x <= outer.Max().x &&
           inner.Max().y <= outer.Max().y;
}

}  // namespace

void Painter::Begin(int width, int height, Under under) {
    everything_ = width != width_ || height != height_ || under == Under::Other;
    width_ = width;
    height_ = height;
    entries_.clear();
    if (under == Under::LastFrame) {
        const Rect screen = {0, 0, static_cast<float>(width), static_cast<float>(height)};
        if (black_.Bounds() != screen) {
            black_.Clear();
            black_.Box(screen, Hex(0x000000));
        }
        Draw(black_);
    }
}

void Painter::Draw(const PaintList& list, const Placement& placement) {
    if (list.Empty() || placement.opacity <= 0 || placement.scale <= 0) return;
    Entry entry = {&list, list.Life(), list.Revision(), 0, placement, {}, {}};
    if (placement.degrees == 0) entry.placement.offset = Rounded(placement.offset);
    entry.placement.clip = RectBetween(Rounded(placement.clip.Min()), Rounded(placement.clip.Max()));
    const Rect screen = {0, 0, static_cast<float>(width_), static_cast<float>(height_)};
    entry.area =
        Intersection(Intersection(Placed(list.Bounds(), entry.placement), entry.placement.clip), screen);
    if (IsEmpty(entry.area)) return;
    entry.solid = Intersection(SolidPart(list, entry.placement), entry.area);
    for (const PaintList::Run& run : list.Runs()) {
        if (run.texture) entry.textures += run.texture->Revision();
    }
    entries_.push_back(entry);
}

bool Painter::End() {
    damage_.Begin(width_, height_);
    if (everything_) {
        damage_.AddEverything();
    } else {
        Compare();
    }
    drawer_.Begin(width_, height_);
    if (!damage_.Empty()) {
        const std::vector<Rect>& areas = damage_.Areas();
        std::vector<size_t> first_seen;
        for (const Rect& area : areas) first_seen.push_back(FirstSeen(area));
        for (size_t i = 0; i < entries_.size(); ++i) {
            const Entry& entry = entries_[i];
            if (!damage_.Touches(entry.area)) continue;
            if (!entry.life.Alive()) {
                LogError("A paint list was destroyed before it was drawn");
                continue;
            }
            for (size_t area = 0; area < areas.size(); ++area) {
                if (i >= first_seen[area] && areas[area].Overlaps(entry.area)) DrawInside(entry, areas[area]);
            }
        }
    }
    drawer_.End();
    std::swap(entries_, last_entries_);
    return !damage_.Empty();
}

// What lies further behind is covered there.
size_t Painter::FirstSeen(const Rect& area) const {
    size_t first = entries_.size();
    while (first > 0 && !(entries_[first - 1].life.Alive() && IsWithin(area, entries_[first - 1].solid)))
        --first;
    return first > 0 ? first - 1 : 0;
}

// Marks what looks different from the last frame.
void Painter::Compare() {
    // Where something was put in or taken away, what stands before and behind it is still the same.
    size_t same = 0;
    size_t now = entries_.size();
    size_t last = last_entries_.size();
    while (same < now && same < last && entries_[same].LooksLike(last_entries_[same])) ++same;
    while (now > same && last > same && entries_[now - 1].LooksLike(last_entries_[last - 1])) {
        --now;
        --last;
    }
    const bool in_pairs = now == last;
    for (size_t i = same; i < now; ++i) {
        if (!in_pairs || !entries_[i].LooksLike(last_entries_[i])) damage_.Add(entries_[i].area);
    }
    for (size_t i = same; i < last; ++i) {
        if (!in_pairs || !entries_[i].LooksLike(last_entries_[i])) damage_.Add(last_entries_[i].area);
    }
}

void Painter::DrawInside(const Entry& entry, const Rect& damaged) {
    const Placement& placement = entry.placement;
    const Rect clip = Intersection(placement.clip, damaged);  // whole pixels
    const bool turned = placement.degrees != 0;
    for (const PaintList::Run& run : entry.list->Runs()) {
        if (!IsShape(run.kind) && !run.texture) continue;
        const Rect whole = Placed(run.bounds, placement);
        const Rect area = Intersection(whole, clip);
        if (IsEmpty(area)) continue;
        const bool cut = !turned && area != whole;
        // Only upright pictures can do without smooth edges.
        const QuadKind kind = turned && run.kind == QuadKind::Picture ? QuadKind::Dial : run.kind;
        placed_.clear();
        for (Quad quad : entry.list->Quads(run)) {
            if (placement.scale != 1) Scale(quad, run.kind, placement.scale);
            quad.min += placement.offset;
            quad.max += placement.offset;
            if (cut) {
                const Rect left = Intersection(RectBetween(quad.min, quad.max), area);
                if (IsEmpty(left)) continue;
                Cut(quad, left.Min(), left.Max());
            }
            if (kind != run.kind) quad.dial = {(quad.from + quad.to) / 2, 1, 0};
            if (placement.opacity < 1) Fade(quad, placement.opacity);
            placed_.push_back(quad);
        }
        const Turn turn = turned ? Turn{placement.degrees, placement.offset, clip} : Turn{};
        drawer_.Add({kind, run.texture.Get(), turn}, area, placed_);
    }
}

}  // namespace engine
