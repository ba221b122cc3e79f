#pragma once

#include <optional>
#include <vector>

#include "ui/battle/field/battle_field.h"

namespace engine {
class SceneObject;
}

namespace game {

// What lies under a pixel of the screen. Valid until the end of the frame.
struct BoardPoint {
    engine::SceneObject* widget = nullptr;  // the foremost one: what is dropped there isn't for the field
    std::optional<engine::Vec3> ground;
    const BattleField::Pad* pad = nullptr;
    const BattleField::Pad* hero_pad = nullptr;  // of the own hero who is seen there

    // Whether the point lies on this widget, or on something in it.
    bool IsOn(const engine::Ref<engine::SceneObject>& widget) const;
};

namespace BattleBoard {

// The widgets that a touch there is for, the foremost first; none where it's for the field. What can't be
// pressed, such as a list of health bars, only lies in front of it.
std::vector<engine::SceneObject*> WidgetsAt(engine::Vec2 pixel);
// What lies under this pixel, behind anything that is being dragged (DragItem).
BoardPoint At(engine::Vec2 pixel);
// What lies there on the field, whichever widgets are in front of it.
BoardPoint OnField(engine::Vec2 pixel);
// The own hero whose figure is seen there, whatever he stands on. -1 without one.
int32_t HeroAt(engine::Vec2 pixel);
// Anybody's hero who is touched there: his figure is there, or he stands on that pad. -1 without one.
int32_t AnyHeroAt(engine::Vec2 pixel);
// The own hero who gets what is dropped there: his figure is there, or he stands on that pad. -1 behind a
// widget.
int32_t HeroOn(engine::Vec2 pixel);

}  // namespace BattleBoard

}  // namespace game
