#pragma once

#include <optional>
#include <string>

#include "engine/core/callback.h"
#include "engine/math/vector.h"
#include "engine/scene/scene_object.h"

namespace game {

// Something to point at, wherever it's seen at the moment: a widget, which may still be to come, a place or a
// thing in the world, or a unit of a battle.
//
//     ScreenTarget button("mainUI/start_button");
//     if (const std::optional<engine::Rect> pixels = button.Find()) ...
class ScreenTarget {
  public:
    // Where in the world something is at the moment; nothing when it's gone.
    using Place = engine::Callback<std::optional<engine::Vec3>()>;

    ScreenTarget() = default;
    // A widget by its path below a canvas, as tables name it.
    explicit ScreenTarget(std::string path) : path_(std::move(path)) {}
    explicit ScreenTarget(const engine::Ref<engine::SceneObject>& target) : object_(target) {}
    explicit ScreenTarget(Place place) : place_(std::move(place)) {}
    explicit ScreenTarget(engine::Vec3 world_point)
        : place_([world_point] { return std::optional(world_point); }) {}

    // The widget or thing; null for mere places, and while it isn't there.
    engine::SceneObject* Object();
    // In pixels. All but widgets are points, without a size. Nothing while it can't be seen.
    std::optional<engine::Rect> Find();

  private:
    std::string path_;
    engine::Ref<engine::SceneObject> object_;
    Place place_;
};

}  // namespace game
