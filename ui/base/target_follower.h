#pragma once

#include <string>
#include <utility>

#include "engine/math/vector.h"
#include "ui/base/add_on.h"
#include "ui/base/screen_target.h"

namespace game {

// Keeps a widget at something else on the screen: a name above a hero, an arrow beside a button.
//
//     TargetFollower::On(arrow)->Follow("MainUI/mail_button", {0, 40});
//
// As long as the target can't be seen, neither can the widget. The offset is in points, to the right and up.
class TargetFollower final : public AddOn<TargetFollower> {
  public:
    TargetFollower() = default;
    TargetFollower(const TargetFollower& other) : AddOn(other) {}

    void Follow(ScreenTarget target, engine::Vec2 offset = {});
    // Follows a widget by its path below a canvas, as tables name it. It may still be to come.
    void Follow(std::string path, engine::Vec2 offset = {}) { Follow(ScreenTarget(std::move(path)), offset); }
    // Follows a widget, or a thing in the world.
    void Follow(const engine::Ref<engine::SceneObject>& target, engine::Vec2 offset = {}) {
        Follow(ScreenTarget(target), offset);
    }
    void Follow(const engine::Ref<engine::Component>& widget, engine::Vec2 offset = {}) {
        Follow(widget ? engine::Ref(widget->Object()) : nullptr, offset);
    }
    void Follow(engine::Vec3 world_point, engine::Vec2 offset = {}) {
        Follow(ScreenTarget(world_point), offset);
    }
    // Follows a unit of a battle.
    void Follow(ScreenTarget::Place unit, engine::Vec2 offset = {}) {
        Follow(ScreenTarget(std::move(unit)), offset);
    }
    // Ends the following; the widget stays where it is.
    void Stop();

    void OnLateStep() override;

  private:
    ScreenTarget target_;
    engine::Vec2 offset_;
    bool follows_ = false;
};

}  // namespace game
