#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "engine/animation/easing.h"
#include "engine/core/callback.h"
#include "engine/core/ref.h"
#include "engine/math/vector.h"

namespace engine {

class SceneObject;

// A change that takes a while: a plan, which does nothing until it is played.
//
//     Tween rise = MoveTo(banner, {0, 80, 0}, 0.3f);
//     PlayTween(rise.Ease(easing::InOutQuad).WhenDone(Bind<&TipsUI::Hide>(this)));
//
// It starts from where things are when its time comes. When its target is destroyed it ends, and calls
// nobody.
class Tween {
  public:
    // Gets the eased progress: 0 at the start, exactly the easing's last value at the end.
    using Change = std::function<void(float progress)>;

    // `begin` is called when the change starts.
    Tween(const Referable& target, float seconds, std::function<Change()> begin);

    Tween& Ease(Easing easing);
    Tween& After(float seconds);
    Tween& WhenDone(Callback<void()> call);

  private:
    friend class TweenPlayer;
    friend Tween InTurn(std::vector<Tween> parts);
    friend Tween Together(std::vector<Tween> parts);

    enum class Kind { Change, InTurn, Together };
    enum class End { NotYet, Done, TargetGone };

    Tween(Kind kind, std::vector<Tween> parts) : kind_(kind), parts_(std::move(parts)) {}

    // Takes what it needs of the seconds.
    End Advance(double& seconds);
    End AdvanceChange(double& seconds);
    End AdvanceInTurn(double& seconds);
    End AdvanceTogether(double& seconds);
    // From now on it changes nothing and calls nobody, even if it is at work.
    void Cancel();
    bool Concerns(const LifeMark& target) const;

    Kind kind_ = Kind::Change;
    LifeMark target_;
    double delay_ = 0;
    double length_ = 0;
    double time_ = 0;
    Easing easing_ = easing::Linear;
    std::function<Change()> begin_;
    Change change_;
    std::vector<Tween> parts_;
    std::vector<End> ends_;  // of the parts
    Callback<void()> when_done_;
};

// One after the other, or all at once. Parts whose targets are gone are passed over; when that goes for all
// of them, nobody is told of the end.
Tween InTurn(std::vector<Tween> parts);
Tween Together(std::vector<Tween> parts);

// Positions and scales are relative to the parent.
Tween MoveTo(SceneObject& object, Vec3 position, float seconds);
Tween MoveToWorld(SceneObject& object, Vec3 position, float seconds);
Tween ScaleTo(SceneObject& object, Vec3 scale, float seconds);
// In so many hops of this height.
Tween JumpTo(SceneObject& object, Vec3 position, float height, int hops, float seconds);

enum class ShakeStrength { Constant, Fading };
// Swings by up to so many degrees about each axis, and ends as it began.
Tween ShakeRotation(SceneObject& object, Vec3 degrees, int swings, float seconds,
                    ShakeStrength strength = ShakeStrength::Fading);

// A number of the target's, by the pair of methods that reads and writes it:
// ChangeTo<&Label::Opacity, &Label::SetOpacity>(label, 0, 0.5f).
template <auto Read, auto Write, class T, class Value>
Tween ChangeTo(T& target, Value to, float seconds) {
    return Tween(target, seconds, [&target, to] {
        return [&target, from = Value((target.*Read)()), to](float progress) {
            (target.*Write)(from + (to - from) * progress);
        };
    });
}
// For what has Opacity and SetOpacity.
template <class T>
Tween FadeTo(T& target, float opacity, float seconds) {
    return ChangeTo<&T::Opacity, &T::SetOpacity>(target, opacity, seconds);
}

// In scaled time, in Phase::Animation. Answers a number for StopTween.
int64_t PlayTween(Tween tween);
// Stopping leaves things where they are, and calls nobody. What has ended may be stopped again.
void StopTween(int64_t number);
void StopTweensOf(const Referable& target);  // also those it only has a part in
void StopAllTweens();
bool IsTweenPlaying(int64_t number);

}  // namespace engine
