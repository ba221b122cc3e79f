#include "engine/templates/flat_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "engine/render/icons.h"
#include "engine/scene/scene_object.h"
#include "engine/templates/painted_picture.h"
#include "engine/ui/look.h"
#include "engine/ui/widget.h"

namespace engine {

namespace {

Color Tinted(const Color& color, const Color& tint) {
    return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

}  // namespace

// "spine_heros/.../hero/600100/spine.prefab" has the one at hero/600100/portrait.
std::string FlatFigure::PortraitOf(std::string_view name) {
    const size_t end = name.rfind('/');
    if (end == std::string_view::npos) return {};
    const size_t key = name.substr(0, end).rfind('/');
    const size_t kind = key == std::string_view::npos ? key : name.substr(0, key).rfind('/');
    const size_t first = kind == std::string_view::npos ? 0 : kind + 1;
    return Concat(name.substr(first, end - first), "/portrait");
}

Figure& FlatFigure::Build(SceneObject& object, const std::string& name) {
    object.GetOrAdd<Area>();
    auto& figure = object.GetOrAdd<Figure>();
    auto& body = AddWidget<FlatFigure>(object, "body", AreaLayout::Fill(), name);
    figure.motion.SetBody(body.Object(), 100, PlainMotion::Room::Flat);
    return figure;
}

void FlatFigure::DefineBelow(const std::string& address) {
    Assets::Current().DefineTemplate(address, [](SceneObject& root, const std::string& wanted) {
        root.Add<Area>(AreaLayout{.size = {160, 160}});
        Build(root, wanted);
    });
}

FlatFigure::FlatFigure(const std::string& name)
    : portrait_(PortraitOf(name)),
      icon_(Icons::Shared().Has(name) ? name : PlaceholderFor(name).icon),
      empty_below_(Icons::Shared().EmptyBelow(icon_)) {
    SetBlocksTouches(false);
    SetQuality(static_cast<int>(StableHash(name) % look::quality.size()));
}

void FlatFigure::SetQuality(int quality) {
    color_ = look::quality[static_cast<size_t>(std::clamp(quality, 0, 3))];
    Repaint();
}

void FlatFigure::OnShow() {
    portrait_.Want([self = Ref(this)] {
        if (self) self->Repaint();
    });
}

void FlatFigure::OnStep() {
    const auto* figure = Object().GetAbove<Figure>();
    if (figure && std::exchange(tint_, figure->GetColor()) != tint_) Repaint();
}

void FlatFigure::Paint(const Sheet& sheet) {
    const float side = std::min(sheet.area.width, sheet.area.height);
    const Rect place = {std::round((sheet.area.width - side) / 2), std::round((sheet.area.height - side) / 2),
                        side, side};
    if (portrait_.Picture()) {
        PaintStandingOn(sheet.list, sheet.area, portrait_.Picture(), tint_);
    } else if (side < sheet.Size(180)) {
        PaintRing(sheet, place);
    } else {
        PaintStanding(sheet, place);
    }
}

void FlatFigure::PaintRing(const Sheet& sheet, const Rect& ring) const {
    const float radius = ring.width / 2;
    sheet.list.Shadow(ring, radius, {.offset = {0, -sheet.Size(4)}, .blur = sheet.Size(12)});
    sheet.list.Box(
        ring, {Hex(0x2a4060, tint_.a), Hex(0x16243a, tint_.a), radius, Tinted(color_, tint_), sheet.Line(3)});
    sheet.list.Icon(icon_, ring.Grown(-std::round(radius * 0.4f)), Tinted(look::text, tint_));
}

// On the ground, in a glow of its colour.
void FlatFigure::PaintStanding(const Sheet& sheet, const Rect& place) const {
    const Vec2 middle = place.Center();
    const float side = place.width;
    const Rect heart = {middle.x - side * 0.1f, middle.y - side * 0.1f, side * 0.2f, side * 0.2f};
    sheet.list.Shadow(
        heart, side * 0.1f,
        {.offset = {}, .blur = side * 0.4f, .color = Tinted(color_, tint_).WithAlpha(0.45f * tint_.a)});
    const float height = std::round(side * 0.085f);
    const Color shade = {0, 0, 0, 0.45f * tint_.a};
    sheet.list.Ellipse({place.x + side * 0.09f, place.y, side * 0.82f, height}, {shade, shade});
    // The feet are a little behind the middle of it.
    const float feet = std::round(height * 0.6f - empty_below_ * side);
    sheet.list.Icon(icon_, {place.x, place.y + feet, side, side}, Tinted(Hex(0xd8e4f0), tint_));
}

}  // namespace engine
