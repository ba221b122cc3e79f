#pragma once

#include <optional>
#include <string>

#include "engine/core/callback.h"
#include "engine/math/vector.h"
#include "ui/base/add_on.h"

namespace game {

// Keeps a widget at something else on the screen: a name above a hero, an arrow beside a button.
//
//     TargetFollower::On(arrow)->Follow("MainUI/mail_button", {0, 40});
//
// As long as the target can't be seen, neither can the widget. The offset is in points, to the right and up.
class TargetFollower final : public AddOn<TargetFollower> {
  public:
    // Where in the world something is at the moment; nothing when it's gone.
    using Place = engine::Callback<std::optional<engine::Vec3>()>;

    TargetFollower() = default;
    TargetFollower(const TargetFollower& other) : AddOn(other) {}

    // A widget by its path below a canvas, as tables name it. It may still be to come.
    void Follow(std::string path, engine::Vec2 offset = {});
    // A widget, or a thing in the world.
    void Follow(const engine::Ref<engine::SceneObject>& target, engine::Vec2 offset = {});
    void Follow(const engine::Ref<engine::Component>& widget, engine::Vec2 offset = {}) {
        Follow(widget ? engine::Ref(widget->Object()) : nullptr, offset);
    }
    void Follow(engine::Vec3 world_point, engine::Vec2 offset = {});
    // A unit of a battle.
    void Follow(Place unit, engine::Vec2 offset = {});
    // Stays where it is.
    void Stop();

    void OnLateStep() override;

  private:
    void Start(const engine::Ref<engine::SceneObject>& target, Place place, engine::Vec2 offset);
    std::optional<engine::Vec2> PixelOfTarget();

    std::string path_;
    engine::Ref<engine::SceneObject> target_;
    Place place_;
    engine::Vec2 offset_;
    bool follows_ = false;
};

}  // namespace game
