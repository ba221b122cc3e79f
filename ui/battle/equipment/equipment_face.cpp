#include "ui/battle/equipment/equipment_face.h"

#include <algorithm>
#include <string>

#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(EquipmentFace, Hidden(choose_gob), color_icon, icon, level_stars, point_gobs, equip_value,
       Hidden(lock_gob), Hidden(recommend_gob), Hidden(raise_gob), equip_name, item_button);

void PaintLevel(engine::PaintList& list, const engine::Rect& area, int32_t level,
                const engine::Color& color) {
    constexpr int32_t exclusive = 6;
    const bool is_exclusive = level >= exclusive;
    const int32_t count = is_exclusive ? 1 : std::max(0, level);
    const float size = std::min(area.height, area.width / static_cast<float>(std::max(1, count)));
    float x = area.x + (area.width - size * static_cast<float>(count)) / 2;
    for (int32_t i = 0; i < count; ++i, x += size) {
        const engine::Rect place = {x, area.y, size, size};
        list.Shadow(place, size / 2, {.offset = {}, .blur = size / 3, .color = engine::look::field});
        list.Icon(is_exclusive ? "queen-crown" : "round-star", place, color);
    }
}

void EquipmentStars::Paint(const engine::Sheet& sheet) {
    PaintLevel(sheet.list, sheet.area, level_, engine::look::gold);
}

void SmeltPointItem::Paint(const engine::Sheet& sheet) {
    const float size = sheet.area.width;
    float y = sheet.area.height;
    for (int32_t i = 0; i < count_; ++i) {
        y -= size;
        const engine::Rect place = {0, y, size, size};
        sheet.list.Shadow(place, size / 2, {.offset = {}, .blur = size / 3, .color = engine::look::field});
        sheet.list.Icon("anvil", place, engine::look::text);
    }
}

void EquipmentFace::OnShow() {
    BasicUIScreen::OnShow();
    Listen(item_button, Bind<&EquipmentFace::Tap>(this));
}

void EquipmentFace::Show(const EquipmentLook& look) {
    icon.SetActive(look.IsKnown());
    if (look.IsKnown()) SetAddressableRawImage(icon, look.icon, {look.IconWithoutArt(), engine::look::text});
    color_icon->SetColor(look.IsKnown() ? look.Color() : engine::look::line);
    level_stars->SetLevel(look.level);
    point_gobs->SetPoint(look.points);
    equip_name->SetValue(look.name);
    equip_name->SetColor(look.Color());
    equip_value->SetValue(look.value == -1 ? "" : std::to_string(look.value));
    Mark({});
}

void EquipmentFace::Mark(const EquipmentMarks& marks) {
    choose_gob.SetActive(marks.chosen);
    lock_gob.SetActive(marks.locked);
    recommend_gob.SetActive(marks.recommended && !marks.locked);
    raise_gob.SetActive(marks.raises);
    const float opacity = marks.faded ? 0.35f : 1;
    if (icon) engine::Area::Of(icon->Object())->SetOpacity(opacity);
}

}  // namespace game
