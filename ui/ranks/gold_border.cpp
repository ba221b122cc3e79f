#include "ui/ranks/gold_border.h"

#include "engine/ui/look.h"

namespace game {

void GoldBorder::Paint(const engine::Sheet& sheet) {
    constexpr float radius = 10;
    sheet.list.Box(sheet.area, {.top = engine::Hex(0, 0),
                                .bottom = engine::Hex(0, 0),
                                .radius = sheet.Size(radius),
                                .border = engine::look::gold,
                                .border_width = sheet.Line(1.5f)});
}

}  // namespace game
