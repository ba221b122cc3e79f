#pragma once

#include "engine/ui/widget.h"

namespace game {

// Base of a component that gives a widget something more. It's made there when somebody first asks for it:
//
//     Countdown::On(time_text)->Until(match.end_time);
//
// On an absent widget it's absent, too: calls do nothing. A copy of the widget has a fresh one.
template <class Self>
class AddOn : public engine::Component {
  public:
    static engine::Widget<Self> On(const engine::Ref<engine::Component>& widget) {
        return widget ? On(engine::Ref(widget->Object())) : nullptr;
    }
    static engine::Widget<Self> On(const engine::Ref<engine::SceneObject>& object) {
        return object ? engine::Ref(object->GetOrAdd<Self>()) : nullptr;
    }
};

}  // namespace game
