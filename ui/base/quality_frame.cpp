#include "ui/base/quality_frame.h"

#include "engine/ui/look.h"

namespace game {

void QualityFrame::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(8);
    sheet.list.Box(sheet.area, engine::look::field, radius);
    const bool is_above = light_ == Light::Above;
    sheet.list.Box(sheet.area, {.top = color_.WithAlpha(is_above ? 0.5f : 0.12f),
                                .bottom = color_.WithAlpha(is_above ? 0.1f : 0.3f),
                                .radius = radius,
                                .border = color_,
                                .border_width = sheet.Line(2)});
}

}  // namespace game
