#include "ui/collection/book/book_look.h"

#include "engine/ui/look.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Rect;

void BookPaper::Paint(const engine::Sheet& sheet) {
    const auto [x, y, width, height] = sheet.area;
    sheet.list.Shadow(sheet.area, sheet.Size(14));
    sheet.list.Box(sheet.area, {.top = Hex(0x6b4327),
                                .bottom = Hex(0x3f2513),
                                .radius = sheet.Size(14),
                                .border = Hex(0x8a5c38),
                                .border_width = sheet.Line(1.5f)});
    const float rim = sheet.Size(12), middle = x + width / 2;
    constexpr Color edge = Hex(0xcdb183);
    // Lower pages show at the outer edges.
    for (const float more : {4.0f, 0.0f}) {
        const float left = x + rim - sheet.Size(more);
        const Rect both = {left, y + rim, width - 2 * (left - x), height - 2 * rim};
        sheet.list.Box(both, {.top = more > 0 ? edge : Hex(0xf4e7ca),
                              .bottom = more > 0 ? edge : Hex(0xe6d3ab),
                              .radius = sheet.Size(8),
                              .border = Hex(0xb99b6b),
                              .border_width = sheet.Line(1)});
    }
    // The pages sink towards the fold.
    const float fold = sheet.Size(30), inset = rim + fold;
    for (const float share : {1.0f, 0.45f}) {
        sheet.list.Line({middle, y + inset}, {middle, y + height - inset}, fold * share, Hex(0x6b4c28, 0.16f),
                        fold * share);
    }
    sheet.list.Box({middle - sheet.Line(1), y + rim, sheet.Line(2), height - 2 * rim}, Hex(0x7d5d36, 0.75f));
}

void BookSheet::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(10);
    sheet.list.Shadow(sheet.area, radius);
    sheet.list.Box(sheet.area, {.top = Hex(0xf4e7ca),
                                .bottom = Hex(0xe6d3ab),
                                .radius = radius,
                                .border = Hex(0x8a5c38),
                                .border_width = sheet.Line(2)});
}

void BookCardBack::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(6);
    if (!is_owned_) {
        return sheet.list.Box(sheet.area, {.top = Hex(0xcbb288),
                                           .bottom = Hex(0xb89c6d),
                                           .radius = radius,
                                           .border = Hex(0x9d8355),
                                           .border_width = sheet.Line(1)});
    }
    sheet.list.Box(sheet.area, Hex(0x1b1712), radius);
    sheet.list.Box(sheet.area, {.top = color_.WithAlpha(0.35f),
                                .bottom = color_.WithAlpha(0.65f),
                                .radius = radius,
                                .border = color_,
                                .border_width = sheet.Line(2)});
}

void BookGlow::Paint(const engine::Sheet& sheet) {
    constexpr Color light = Hex(0xf7a823);
    const float radius = sheet.Size(10);
    sheet.list.Shadow(sheet.area, radius,
                      {.offset = {}, .blur = sheet.Size(14), .color = light.WithAlpha(0.7f)});
    sheet.list.Box(sheet.area, {.top = light,
                                .bottom = Hex(0xe88d12),
                                .radius = radius,
                                .border = Hex(0xffe3a1),
                                .border_width = sheet.Line(1.5f)});
}

void BookTag::Paint(const engine::Sheet& sheet) {
    if (text_.empty()) return;
    const float radius = sheet.area.height / 2;
    if (is_live_) {
        sheet.list.Box(sheet.area, {.top = Hex(0xe0524d),
                                    .bottom = Hex(0xb5302c),
                                    .radius = radius,
                                    .border = Hex(0xf39a8f),
                                    .border_width = sheet.Line(1)});
    } else {
        sheet.list.Box(sheet.area, Hex(0x1b1712, 0.5f), radius);
    }
    sheet.list.Text(text_, sheet.area,
                    {.size = sheet.Size(engine::look::note_size), .color = engine::look::text},
                    engine::AlignX::Center);
}

}  // namespace game
