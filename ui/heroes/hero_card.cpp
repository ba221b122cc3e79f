#include "ui/heroes/hero_card.h"

#include <cmath>

#include "engine/ui/look.h"

namespace game {

using engine::Hex;

void ChosenRing::Paint(const engine::Sheet& sheet) {
    constexpr engine::Color light = Hex(0xfff1cf);
    const float radius = sheet.Size(12);
    sheet.list.Shadow(sheet.area, radius,
                      {.offset = {}, .blur = sheet.Size(14), .color = light.WithAlpha(0.6f)});
    sheet.list.Box(sheet.area, light, radius);
}

void HeroShade::Paint(const engine::Sheet& sheet) {
    constexpr engine::Color dark = engine::look::field;
    const float radius = sheet.Size(6);
    const auto [x, y, width, height] = sheet.area;
    const float fade = std::round(height * 0.6f);
    const float base = std::round(height * 0.14f);
    sheet.list.Box({x, y + base, width, fade - base}, {.top = dark.WithAlpha(0), .bottom = dark.WithAlpha(0.85f)});
    sheet.list.Box({x, y, width, base}, dark.WithAlpha(0.85f), radius);
    if (is_dark_) sheet.list.Box(sheet.area, dark.WithAlpha(0.6f), radius);
}

}  // namespace game
