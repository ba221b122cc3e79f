#include "ui/players/face_ring.h"

namespace game {

void FaceRing::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.area.width / 2;
    frame_.PaintFrame(sheet);
    sheet.list.Shadow(sheet.area, radius, {.offset = {0, -sheet.Size(2)}, .blur = sheet.Size(6)});
    if (frame_.color != plain)
        sheet.list.Shadow(sheet.area, radius,
                          {.offset = {}, .blur = sheet.Size(7), .color = frame_.color.WithAlpha(0.7f)});
    sheet.list.Box(sheet.area, {.top = engine::Hex(0x35506f),
                                .bottom = engine::Hex(0x16233a),
                                .radius = radius,
                                .border = frame_.color,
                                .border_width = sheet.Line(2.5f)});
}

}  // namespace game
