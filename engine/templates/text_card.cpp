#include "engine/templates/text_card.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

// A column is as high as its rows. Where the text scrolls, it's the window onto it that fills the card.
float HeightOf(SceneObject& object, float width) {
    if (auto* text = object.Get<Text>()) return text->NaturalSize(width).y;
    if (auto* rows = object.Get<Stack>()) return rows->NaturalSize(width).y;
    const bool scrolls = object.Get<ScrollView>() && object.ChildCount() > 0;
    return scrolls ? Area::Of(object.Child(0))->Size().y : 0;
}

}  // namespace

Vec2 TextCard::NaturalSize(float width) {
    constexpr float highest = 600;
    for (SceneObject* child : Object().Children()) {
        const AreaLayout layout = Area::Of(*child)->Layout();
        if (!child->Active() || layout.anchor_min != Vec2{0, 0} || layout.anchor_max != Vec2{1, 1}) continue;
        const float height = HeightOf(*child, width + layout.size.x);
        if (height > 0) return {width, std::min(height - layout.size.y, highest)};
    }
    return Area::Of(Object())->Size();
}

}  // namespace engine
