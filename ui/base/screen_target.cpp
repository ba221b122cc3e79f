#include "ui/base/screen_target.h"

#include "engine/render/world/camera.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"

namespace game {

using engine::Canvas;
using engine::Rect;
using engine::SceneObject;

namespace {

SceneObject* FindOnCanvases(const std::string& path) {
    const std::vector<Canvas*>& canvases = Canvas::All();
    for (size_t i = canvases.size(); i > 0; --i) {
        if (SceneObject* found = canvases[i - 1]->Object().Find(path)) return found;
    }
    return nullptr;
}

Rect PointAt(engine::Vec2 pixel) {
    return {pixel.x, pixel.y, 0, 0};
}

std::optional<Rect> Seen(engine::Vec3 world_point) {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return {};
    const engine::Vec3 seen = camera->ToScreen(world_point);
    return seen.z > 0 ? std::optional(PointAt(seen.XY())) : std::nullopt;
}

}  // namespace

SceneObject* ScreenTarget::Object() {
    // Looks again when the widget is gone or hidden: screens are made anew, and rows change their places.
    if (!path_.empty() && (!object_ || !object_->Visible())) {
        object_ = nullptr;
        if (SceneObject* found = FindOnCanvases(path_)) object_ = engine::Ref(*found);
    }
    return object_.Get();
}

std::optional<Rect> ScreenTarget::Find() {
    if (place_) {
        const std::optional<engine::Vec3> point = place_();
        return point ? Seen(*point) : std::nullopt;
    }
    const SceneObject* object = Object();
    if (!object || !object->Visible()) return {};
    auto* canvas = object->GetAbove<Canvas>();
    if (!canvas) return Seen(object->Position());
    canvas->LayOut();
    const engine::Area* area = engine::Area::Of(*object);
    return area ? area->ScreenRect() : PointAt(object->Position().XY());
}

}  // namespace game
