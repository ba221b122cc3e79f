#include "ui/guild/guild_banner.h"

#include "engine/ui/look.h"

namespace game {

using engine::Hex;
using engine::Rect;

// All numbers are points of a banner of 380 x 418; the middle of the emblem is 133 below its upper edge.
void GuildBanner::Paint(const engine::Sheet& sheet) {
    const float x = sheet.area.x, top = sheet.area.y + sheet.area.height;
    const auto place = [&](float left, float down, float wide, float high) {
        return Rect{x + sheet.Size(left), top - sheet.Size(down + high), sheet.Size(wide), sheet.Size(high)};
    };
    constexpr engine::Color light = Hex(0xfbe3a8), gold = Hex(0xd9a441), dark = Hex(0x8a5a1c);

    // Painted from behind: the fringes, then the cloth, then the rod.
    constexpr int fringes = 10;
    for (int i = 0; i < fringes; ++i) {
        const Rect one = place(42 + static_cast<float>(i) * 30, 392, 22, 26);
        sheet.list.Box(one, {.top = gold, .bottom = dark, .radius = sheet.Size(5)});
    }
    const Rect cloth = place(32, 14, 316, 388);
    sheet.list.Shadow(cloth, sheet.Size(2));
    sheet.list.Box(cloth, {.top = Hex(0xa8313c),
                           .bottom = Hex(0x541420),
                           .radius = sheet.Size(2),
                           .border = engine::look::gold,
                           .border_width = sheet.Line(2)});
    sheet.list.Box(place(42, 24, 296, 368),
                   {.top = Hex(0, 0), .bottom = Hex(0, 0), .border = gold.WithAlpha(0.5f)});
    sheet.list.Box(place(16, 7, 348, 11), {.top = light, .bottom = dark, .radius = sheet.Size(5)});
    for (const float ball : {8.0f, 352.0f})
        sheet.list.Box(place(ball, 2, 20, 20), {.top = light, .bottom = dark, .radius = sheet.Size(10)});

    sheet.list.Icon("laurels", place(88, 38, 204, 204), {.tint = dark, .upper_tint = light});
    sheet.list.Box(place(130, 73, 120, 120), {.top = Hex(0x6e1a29),
                                              .bottom = Hex(0x2f0a15),
                                              .radius = sheet.Size(60),
                                              .border = gold,
                                              .border_width = sheet.Line(5)});
}

}  // namespace game
