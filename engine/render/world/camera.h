#pragma once

#include <span>

#include "engine/math/frustum.h"
#include "engine/math/matrix.h"
#include "engine/math/ray.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace engine {

// Sees the world from where its object stands, along the object's forward direction. Pixels count from the
// lower left corner of the screen; depths are distances in front of the camera, negative ones behind it.
class Camera : public Component {
  public:
    int order = 0;             // lower ones are drawn first, and what they see lies behind
    float field_of_view = 60;  // vertical, degrees
    bool orthographic = false;
    float orthographic_size = 5;  // half the height of what it sees
    float near = 0.3f;
    float far = 1000;
    Color background = Hex(0x0d1420);  // of the first one

    void OnShow() override;
    void OnHide() override;

    // Those that are visible, in the order of drawing.
    static std::vector<Camera*> All();
    // The first on an object tagged "MainCamera", else the first of all; null when there is none.
    static Camera* Main();

    Matrix WorldToPicture() const;
    Frustum Planes() const { return FrustumOf(WorldToPicture()); }

    // x and y are pixels, z is the depth.
    Vec3 ToScreen(Vec3 world) const;
    Vec3 ToWorld(Vec2 pixel, float depth) const;
    // Through the pixel; its direction has the length 1.
    Ray RayThrough(Vec2 pixel) const;

  private:
    // From the middle of the screen, in the picture's plane at depth 1. Without perspective, at any depth.
    Vec2 HalfPicture() const;
};

}  // namespace engine
