#pragma once

#include "engine/templates/view_template.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Fills a place with a list of cards side by side, which is pulled sideways.
//
//     struct HeroCards : ListOf<int32_t, HeroCard> {};
//     cards_ = MakeCardRow<HeroCards>(*cards_gob, 98);  // as wide as a card
template <class Adapter>
engine::Widget<Adapter> MakeCardRow(engine::SceneObject& place, float width) {
    constexpr float gap = 2;
    auto& row = engine::AddWidget<engine::ListView>(place, "cards", engine::AreaLayout::Fill(),
                                                    engine::ScrollView::Axes::Horizontal);
    row.spacing = gap;
    engine::MakeBlock(row.AddTemplate("card", width), engine::WidgetClass::Of<typename Adapter::EntryView>());
    return row.Object().Add<Adapter>();
}

}  // namespace game
