#include "ui/battle/equipment/level_filter.h"

#include "app/text/quality_colors.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/battle/equipment/equipment_face.h"

namespace game {

FIELDS(LevelFilter, level_chips);

void LevelChip::Paint(const engine::Sheet& sheet) {
    const engine::Color color = QualityColors::GetEquipmentColorByLevel(level_);
    const bool is_lit = is_chosen_ || Hovered();
    sheet.list.Box(sheet.area, {.top = is_lit ? color.WithAlpha(0.45f) : engine::look::field,
                                .bottom = is_lit ? color.WithAlpha(0.2f) : engine::look::field,
                                .radius = sheet.Size(8),
                                .border = is_chosen_ ? color : engine::look::line,
                                .border_width = sheet.Line(is_chosen_ ? 2.0f : 1.0f)});
    const float size = sheet.Size(10);
    PaintLevel(sheet.list, {0, sheet.area.Center().y - size / 2, sheet.area.width, size}, level_, color);
}

void LevelFilter::OnShow() {
    BasicUIScreen::OnShow();
    int32_t level = 0;
    for (const auto& chip : level_chips) {
        chip->SetLevel(++level);
        Listen(chip, Bind<&LevelFilter::Press>(this));
    }
}

void LevelFilter::SetLevel(int32_t level) {
    if (std::exchange(level_, level) == level) return;
    int32_t own = 0;
    for (const auto& chip : level_chips) chip->SetChosen(++own == level);
    changed.Raise();
}

}  // namespace game
