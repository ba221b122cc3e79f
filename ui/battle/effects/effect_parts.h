#pragma once

#include "engine/core/ref.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"

// What the templates of effects are put together from.
namespace game {

// Shows a part of an effect a while after the effect itself, each time anew.
class EffectDelay final : public engine::Component {
  public:
    engine::Ref<engine::SceneObject> target;
    float delay = 1;  // seconds

    void OnShow() override;
    void OnStep() override;

  private:
    float left_ = 0;
};

// Hides its object for a while, once.
class Delay final : public engine::Component {
  public:
    float delay_time = 1;  // seconds

    void OnStart() override;
    void DelayFunc();
};

class FXRotation final : public engine::Component {
  public:
    engine::Vec3 force_direction;  // degrees in a sixtieth of a second
    float speed_multiplier = 1;
    bool is_about_world = false;  // turns about the axes of the world, else about the object's own

    void OnStep() override;
};

}  // namespace game
