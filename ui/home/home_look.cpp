#include "ui/home/home_look.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Rect;

void HomeWall::Paint(const engine::Sheet& sheet) {
    constexpr float plank = 128;  // points
    const auto [x, y, width, height] = sheet.area;
    sheet.list.Box(sheet.area, {.top = Hex(0x4a3018), .bottom = Hex(0x120b07)});
    for (float at = plank / 2; at * sheet.scale < width; at += plank) {
        const float edge = x + sheet.Size(at);
        sheet.list.Box({edge, y, sheet.Line(2), height}, Hex(0x0a0604, 0.7f));
        sheet.list.Box({edge + sheet.Line(2), y, sheet.Line(1), height}, Hex(0x7a5330, 0.35f));
    }
}

void HomeCabinet::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(12), rim = sheet.Size(6);
    sheet.list.Shadow(sheet.area, radius);
    sheet.list.Box(sheet.area, {.top = Hex(0x7a4f2e),
                                .bottom = Hex(0x4a2c17),
                                .radius = radius,
                                .border = Hex(0xa9764a),
                                .border_width = sheet.Line(1.5f)});
    const auto [x, y, width, height] = sheet.area;
    sheet.list.Box({x + rim, y + rim, width - 2 * rim, height - 2 * rim},
                   {.top = Hex(0x2c1a0f), .bottom = Hex(0x1a0f08), .radius = radius - rim / 2});
}

void HomeBoard::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(4);
    sheet.list.Shadow(sheet.area, radius, {.offset = {0, -sheet.Size(6)}, .blur = sheet.Size(12)});
    sheet.list.Box(sheet.area, {.top = Hex(0xb9814f),
                                .bottom = Hex(0x6b4225),
                                .radius = radius,
                                .border = Hex(0xdba873),
                                .border_width = sheet.Line(1)});
}

void HomeNiche::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(12);
    sheet.list.Box(sheet.area, {.top = Hex(0x3b2618),
                                .bottom = Hex(0x22140b),
                                .radius = radius,
                                .border = Hex(0x5a3b24),
                                .border_width = sheet.Line(1)});
    if (glow_ == Glow::None) return;
    const bool is_strong = glow_ == Glow::Strong;
    sheet.list.Box(sheet.area, {.top = color_.WithAlpha(is_strong ? 0.3f : 0.12f),
                                .bottom = color_.WithAlpha(is_strong ? 0.55f : 0.3f),
                                .radius = radius,
                                .border = color_.WithAlpha(is_strong ? 1 : 0.45f),
                                .border_width = sheet.Line(is_strong ? 2 : 1)});
}

}  // namespace game
