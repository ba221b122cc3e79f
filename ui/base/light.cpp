#include "ui/base/light.h"

#include <algorithm>

namespace game {

namespace {

// A disc in the middle of `area`, as large as this share of what there is room for.
engine::Rect DiscIn(const engine::Rect& area, float share) {
    const float side = std::min(area.width, area.height) * share;
    return {(area.width - side) / 2, (area.height - side) / 2, side, side};
}

}  // namespace

void ColumnShade::Paint(const engine::Sheet& sheet) {
    constexpr engine::Color dark = engine::Hex(0x0d1420, 0.93f);
    const float reach = sheet.Size(150);
    const auto [x, y, width, height] = sheet.area;
    // Its upper and lower ends fade outside of the screen.
    const engine::Rect column = {x + reach, y - 2 * reach, width + 2 * reach, height + 4 * reach};
    sheet.list.Shadow(column, 0, {.offset = {}, .blur = reach, .color = dark});
}

void Glow::Paint(const engine::Sheet& sheet) {
    const engine::Rect light = DiscIn(sheet.area, 0.6f);
    sheet.list.Shadow(light, light.width / 2,
                      {.offset = {}, .blur = light.width / 3, .color = color_.WithAlpha(0.45f)});
}

void GlowingRing::Paint(const engine::Sheet& sheet) {
    Glow::Paint(sheet);
    const engine::Rect ring = DiscIn(sheet.area, 0.75f);
    sheet.list.Box(ring, {.top = color_.WithAlpha(0.05f),
                          .bottom = color_.WithAlpha(0.22f),
                          .radius = ring.width / 2,
                          .border = color_,
                          .border_width = sheet.Line(4)});
}

}  // namespace game
