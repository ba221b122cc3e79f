#include "engine/templates/flat_figure.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"
#include "engine/ui/widget.h"

namespace engine {

namespace {

Color Tinted(const Color& color, const Color& tint) {
    return {color.r * tint.r, color.g * tint.g, color.b * tint.b, color.a * tint.a};
}

}  // namespace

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

FlatFigure::FlatFigure(const std::string& name) : icon_(PlaceholderFor(name).icon) {
    SetBlocksTouches(false);
    SetQuality(static_cast<int>(StableHash(name) % look::quality.size()));
}

void FlatFigure::SetQuality(int quality) {
    color_ = look::quality[static_cast<size_t>(std::clamp(quality, 0, 3))];
    Repaint();
}

void FlatFigure::OnStep() {
    const auto* figure = Object().GetAbove<Figure>();
    if (figure && std::exchange(tint_, figure->GetColor()) != tint_) Repaint();
}

void FlatFigure::Paint(const Sheet& sheet) {
    const float side = std::min(sheet.area.width, sheet.area.height);
    const Rect ring = {std::round((sheet.area.width - side) / 2), std::round((sheet.area.height - side) / 2),
                       side, side};
    const Color color = Tinted(color_, tint_);
    sheet.list.Shadow(ring, side / 2, {.offset = {0, -sheet.Size(4)}, .blur = sheet.Size(12)});
    sheet.list.Box(ring, {Hex(0x2a4060).WithAlpha(tint_.a), Hex(0x16243a).WithAlpha(tint_.a), side / 2, color,
                          sheet.Line(3)});
    sheet.list.Icon(icon_, ring.Grown(-std::round(side * 0.2f)), Tinted(look::text, tint_));
}

}  // namespace engine
