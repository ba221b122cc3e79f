#include "engine/ui/look.h"

namespace engine::look {

void Panel::Paint(const Sheet& sheet) {
    static constexpr struct {
        Color top;
        Color bottom;
        Color border;
        float radius;
    } rows[] = {
        {Hex(0x1e2f49), Hex(0x152236), Hex(0x3a5880), 12},
        {field, field, line, 10},
        {Hex(0x17253b), Hex(0x15213a), line, 10},
        {Hex(0x2c4a70), Hex(0x25405f), gold, 10},
        {Hex(0x3b6a8a), Hex(0x17253b), Hex(0x3b6a8a, 0), 10},
        {Hex(0x0d1420, 0), Hex(0x0d1420, 0.9f), Hex(0, 0), 0},
        {Hex(0x0d1420, 0.97f), Hex(0x0a101a, 0.97f), line, 0},
        {gold, Hex(0xe9a83f), gold, 10},
        {Hex(0x2a3c5c), Hex(0x22314d), Hex(0x3a5880), 12},
        {Hex(0x3d6ea8), Hex(0x2f5688), Hex(0x6ea3dd), 12},
    };
    const auto& [top, bottom, border, radius] = rows[static_cast<size_t>(style_)];
    if (style_ == Style::Window) {
        sheet.list.Shadow(sheet.area, sheet.Size(radius),
                          {.offset = {0, -sheet.Size(8)}, .blur = sheet.Size(24)});
    }
    const BoxStyle box = {top, bottom, sheet.Size(radius), border, sheet.Line(1)};
    if (style_ == Style::Heard || style_ == Style::Said) {
        // The corner at the speaker's face is sharper.
        const float usual = box.radius, sharp = sheet.Size(3);
        const bool is_own = style_ == Style::Said;
        return sheet.list.Box(sheet.area, box,
                              {.upper_left = is_own ? usual : sharp,
                               .upper_right = is_own ? sharp : usual,
                               .lower_right = usual,
                               .lower_left = usual});
    }
    sheet.list.Box(sheet.area, box);
}

}  // namespace engine::look
