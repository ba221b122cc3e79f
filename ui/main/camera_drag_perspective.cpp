#include "ui/main/camera_drag_perspective.h"

#include <algorithm>
#include <cmath>

#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/pointer.h"

namespace game {

void CameraDragPerspective::OnStart() {
    SetCameraPosition(Object().LocalPosition().x, defY, defZ);
}

void CameraDragPerspective::SetCameraPosition(float x, float y, float z) {
    target_x_ = Clamped(x);
    y_ = y;
    z_ = z;
    Object().SetLocalPosition({target_x_, y_, z_});
}

void CameraDragPerspective::ResetCameraPosition(float x) {
    if (auto* camera = Object().Get<engine::Camera>()) camera->field_of_view = 60;
    SetCameraPosition(x, defY, defZ);
}

float CameraDragPerspective::GetCameraProgress() const {
    if (minX == maxX) return 0;
    return std::clamp((Object().LocalPosition().x - minX) / (maxX - minX), 0.0f, 1.0f);
}

float CameraDragPerspective::Clamped(float x) const {
    return std::max(minX, std::min(x, maxX));
}

void CameraDragPerspective::OnStep() {
    constexpr float arrived = 0.01f;
    Drag();
    const float way = target_x_ - Object().LocalPosition().x;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    const float share = std::abs(way) < arrived ? 1 : std::clamp(seconds * damping, 0.0f, 1.0f);
    Object().SetLocalPosition({target_x_ - way * (1 - share), y_, z_});
}

void CameraDragPerspective::Drag() {
    const engine::Input& input = engine::Display::Current().CurrentInput();
    // A release always ends the drag, wherever the pointer is.
    if (input.released) is_dragging_ = false;
    if (input.pressed && !(ignoreUI && engine::Pointer::Current().OverInterface())) {
        is_dragging_ = input.held;
        drag_origin_ = input.pointer;
    }
    const auto* camera = Object().Get<engine::Camera>();
    if (!is_dragging_ || !camera || Distance(drag_origin_, input.pointer) < deadZone) return;
    const float pulled = camera->ToWorld(drag_origin_, projectionHeight).x -
                         camera->ToWorld(input.pointer, projectionHeight).x;
    drag_origin_ = input.pointer;
    SetCameraPosition(target_x_ + pulled * dragSpeed);
}

}  // namespace game
