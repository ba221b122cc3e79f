#pragma once

#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace engine {
class Camera;
}

namespace game {

// An eye above a plane, which the player pulls with a finger. What moves is its offset; the eye stands before
// it, as near as its distance says.
class PulledCamera : public engine::Component {
  public:
    // Whether the player has moved the field since the last press: then releasing it is no click.
    bool HasBeenPulled() const { return has_been_pulled_; }

  protected:
    // Eases to this distance. A change on the way takes as long as the way so far.
    void Scale(float distance) { ScaleIn(0.5f, distance); }
    void ScaleIn(float seconds, float distance);
    void Shake(engine::Vec3 degrees);
    // Glides there within a fifth of a second, fast at first.
    void GlideToHero(engine::Vec3 target);
    // Goes on with GlideToHero; false when there is no such glide.
    bool StepToHero(float seconds);

    // Follows what the player's fingers do in this frame.
    void Pull();
    virtual void Pinch(float pixels, float seconds);  // how much farther apart two fingers are
    // How far the offset goes when the finger has gone from one pixel to another.
    virtual engine::Vec3 PulledBy(const engine::Camera& camera, engine::Vec2 from, engine::Vec2 to) const;
    virtual engine::Vec3 Limited(engine::Vec3 offset) const = 0;
    // Puts the eye in front of what it looks at, a little nearer or farther than in the last frame.
    void StepEye(float seconds);

    engine::Vec3 offset_;
    float distance_ = 0;  // from the offset to the eye, backwards
    float target_distance_ = 0;
    float scaling_left_ = 0;  // seconds

  private:
    void PullTo(const engine::Camera& camera, engine::Vec2 pixel);

    engine::Vec3 hero_target_;
    float hero_left_ = 0;

    bool began_on_widget_ = false;
    bool is_pulling_ = false;
    bool has_been_pulled_ = false;
    engine::Vec2 pressed_at_, last_;  // pixels
    float apart_ = 0;                 // two fingers, in pixels; 0: there are none
};

}  // namespace game
