#include "engine/templates/text_card.h"

#include "engine/scene/scene_object.h"
#include "engine/ui/text.h"

namespace engine {

Vec2 TextCard::NaturalSize(float width) {
    for (SceneObject* child : Object().Children()) {
        auto* text = child->Get<Text>();
        if (!text || !child->Active()) continue;
        const AreaLayout layout = Area::Of(*child)->Layout();
        if (layout.anchor_min != Vec2{0, 0} || layout.anchor_max != Vec2{1, 1}) continue;
        return {width, text->NaturalSize(width + layout.size.x).y - layout.size.y};
    }
    return Area::Of(Object())->Size();
}

}  // namespace engine
