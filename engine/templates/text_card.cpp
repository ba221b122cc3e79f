#include "engine/templates/text_card.h"

#include <algorithm>

#include "engine/scene/scene_object.h"
#include "engine/templates/view.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

float HeightToHold(const SceneObject& object, float width);

// A column is as high as its rows. Where the text scrolls, it's the window onto it that fills the card. A
// view needs what fills it.
float HeightOf(SceneObject& object, float width) {
    if (auto* text = object.Get<Text>()) return text->NaturalSize(width).y;
    if (auto* rows = object.Get<Stack>()) return rows->NaturalSize(width).y;
    if (object.Get<ScrollView>()) return object.ChildCount() > 0 ? Area::Of(object.Child(0))->Size().y : 0;
    return object.Get<View>() ? HeightToHold(object, width) : 0;
}

// With what is kept free around the child that fills the object; 0 when none does.
float HeightToHold(const SceneObject& object, float width) {
    for (SceneObject* child : object.Children()) {
        const AreaLayout layout = Area::Of(*child)->Layout();
        if (!child->Active() || layout.anchor_min != Vec2{0, 0} || layout.anchor_max != Vec2{1, 1}) continue;
        const float height = HeightOf(*child, width + layout.size.x);
        if (height > 0) return height - layout.size.y;
    }
    return 0;
}

}  // namespace

Vec2 TextCard::NaturalSize(float width) {
    constexpr float highest = 600;
    const float height = HeightToHold(Object(), width);
    return height > 0 ? Vec2{width, std::min(height, highest)} : Area::Of(Object())->Size();
}

}  // namespace engine
