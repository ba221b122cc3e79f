#pragma once

#include <vector>

#include "engine/render/world/eye.h"
#include "engine/scene/component.h"

namespace engine {

// Shows the world on the screen, seen from where its object stands, along the object's forward direction.
class Camera : public Component {
  public:
    int order = 0;             // lower ones are drawn first, and what they see lies behind
    float field_of_view = 60;  // vertical, degrees
    float narrowest = 0;       // as of an Eye
    bool orthographic = false;
    float orthographic_size = 5;  // half the height of what it sees
    float near = 0.3f;
    float far = 1000;
    Color background = Hex(0x0d1420);  // of the first one

    void OnShow() override;
    void OnHide() override;

    // All visible cameras, in the order of drawing.
    static std::vector<Camera*> All();
    // The first on an object tagged "MainCamera", else the first of all; null when there is none.
    static Camera* Main();

    // As it sees now.
    Eye Sight() const;
    Matrix WorldToPicture() const { return Sight().WorldToPicture(); }
    Frustum Planes() const { return FrustumOf(WorldToPicture()); }
    Vec3 ToScreen(Vec3 world) const { return Sight().ToPixel(world); }
    Vec3 ToWorld(Vec2 pixel, float depth) const { return Sight().ToWorld(pixel, depth); }
    Ray RayThrough(Vec2 pixel) const { return Sight().RayThrough(pixel); }
};

}  // namespace engine
