#include "ui/heroes/hero_card.h"

#include <cmath>

#include "engine/ui/look.h"

namespace game {

using engine::Hex;

void ChosenRing::Paint(const engine::Sheet& sheet) {
    constexpr engine::Color light = Hex(0xfff1cf);
    const float radius = sheet.Size(12);
    sheet.list.Shadow(sheet.area, radius,
                      {.offset = {}, .blur = sheet.Size(12), .color = light.WithAlpha(0.5f)});
    sheet.list.Box(sheet.area, {.top = engine::look::field,
                                .bottom = engine::look::field,
                                .radius = radius,
                                .border = light,
                                .border_width = sheet.Size(2.5f)});
}

void HeroShade::Paint(const engine::Sheet& sheet) {
    constexpr engine::Color dark = engine::look::field;
    const float radius = sheet.Size(6);
    const auto [x, y, width, height] = sheet.area;
    // The lowest quarter of the card is for the name: pictures of heads end above it.
    const float base = std::round(height * 0.27f);
    const float fade = std::round(height * 0.3f);
    sheet.list.Box({x, y, width, base}, dark, radius);
    sheet.list.Box({x, y + radius, width, base - radius}, dark);
    sheet.list.Box({x, y + base, width, fade}, {.top = dark.WithAlpha(0), .bottom = dark});
    if (is_dark_) sheet.list.Box(sheet.area, dark.WithAlpha(0.6f), radius);
}

}  // namespace game
