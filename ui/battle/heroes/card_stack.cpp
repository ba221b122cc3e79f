#include "ui/battle/heroes/card_stack.h"

#include "engine/ui/area.h"

namespace game {

void StackInCard(const engine::Widget<engine::SceneObject>& card, float from,
                 std::initializer_list<StackRow> rows) {
    constexpr float edge = 16, gap = 8;
    if (!card) return;
    float y = from;
    for (const StackRow& row : rows) {
        if (!row.object || !row.object->Active()) continue;
        engine::Area& area = *engine::Area::Of(*row.object);
        area.FitNow();
        const engine::Vec2 size = area.Size();
        area.SetLayout(engine::AreaLayout::At(edge, y, size.x, size.y));
        y += size.y + gap;
    }
    engine::Area& area = *engine::Area::Of(*card);
    area.SetLayout(engine::AreaLayout::At(0, 0, area.Size().x, y - gap + edge));
}

}  // namespace game
