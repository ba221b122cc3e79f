#pragma once

#include "engine/math/vector.h"
#include "engine/render/world/camera.h"
#include "engine/scene/component.h"

namespace game {

// Lets the player pull the camera on this object sideways along a rail. The camera glides after the pointer.
class CameraDragPerspective final : public engine::Component {
  public:
    float minX = 25, maxX = 150;
    float defY = 0, defZ = -20;   // of the rail
    float dragSpeed = 5;          // how much farther it goes than the pointer
    float damping = 2.5f;         // of the way that is left, each second
    bool ignoreUI = true;         // touches of the interface don't pull
    float deadZone = 10;          // pixels
    float projectionHeight = 10;  // the depth at which the pointer's way is measured

    void OnStart() override;
    void OnStep() override;
    void OnHide() override { is_dragging_ = false; }

    // Moves the camera at once, and its rail with it.
    void SetCameraPosition(float x, float y, float z);
    void ResetCameraPosition(float x);
    // Lets the camera glide along the rail.
    void SetCameraPosition(float x) { target_x_ = Clamped(x); }
    // Where on the rail the camera is: 0 at the left end, 1 at the right one.
    float GetCameraProgress() const;

  private:
    float Clamped(float x) const;
    void Drag();

    engine::Vec2 drag_origin_;  // where the last pull was applied
    bool is_dragging_ = false;
    float target_x_ = 0, y_ = 0, z_ = 0;
};

}  // namespace game
