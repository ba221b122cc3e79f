/*
 * Components that hide an object and show it again after a time, or turn it evenly at any frame
 * rate.
 */
#include "ui/battle/effects/effect_parts.h"

#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace game {

namespace {

float Seconds() {
    return static_cast<float>(engine::Runtime::Current().Clock().delta);
}

}  // namespace

void EffectDelay::OnShow() {
    if (target) target->SetActive(false);
    left_ = delay;
}

void EffectDelay::OnStep() {
    if (left_ < 0) return;
    left_ -= Seconds();
    if (left_ > 0) return;
    // Below 0 means done: later steps return at once until OnShow sets the delay anew.
    left_ = -1;
    if (target) target->SetActive(true);
}

void Delay::OnStart() {
    CallLater(delay_time, engine::Bind<&Delay::DelayFunc>(this));
    Object().SetActive(false);
}

void Delay::DelayFunc() {
    Object().SetActive(true);
}

void FXRotation::OnStep() {
    // A frame of a thirtieth of a second counts as two sixtieths and turns twice force_direction.
    const engine::Quaternion turn =
        engine::Quaternion::FromEuler(force_direction * (speed_multiplier * Seconds() * 60));
    const engine::Quaternion now = Object().LocalRotation();
    Object().SetLocalRotation(is_about_world ? turn * now : now * turn);
}

}  // namespace game
