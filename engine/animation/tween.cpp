/*
 * Runs changes over time, single ones or trees of them. PlayTween hands a tween to the one
 * TweenPlayer, which advances it each frame until it ends or is stopped. A tween takes the seconds
 * it needs from the amount it's given and leaves the rest, so that a sequence loses no time
 * between its parts. Stopping only marks and cancels; the player removes what has ended at the end
 * of its own Advance.
 */
#include "engine/animation/tween.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <numbers>
#include <utility>

#include "engine/animation/frame_timer.h"
#include "engine/core/guard.h"
#include "engine/core/world.h"
#include "engine/math/quaternion.h"
#include "engine/scene/kept_component.h"
#include "engine/scene/scene_object.h"

namespace engine {

Tween::Tween(const Referable& target, float seconds, std::function<Change()> begin)
    : target_(target.Life()), length_(std::max(0.0f, seconds)), begin_(std::move(begin)) {}

Tween& Tween::Ease(Easing easing) {
    easing_ = easing;
    return *this;
}

Tween& Tween::After(float seconds) {
    delay_ = std::max(0.0f, seconds);
    return *this;
}

Tween& Tween::WhenDone(Callback<void()> call) {
    when_done_ = std::move(call);
    return *this;
}

Tween::End Tween::Advance(double& seconds) {
    // The delay is paid first: with 0.5 to wait and 0.2 given, 0.3 remain and nothing else
    // happens. With 0.7 given, 0.2 are left for the change itself.
    const double waited = std::min(delay_, seconds);
    delay_ -= waited;
    seconds -= waited;
    if (delay_ > 0) return End::NotYet;

    const End end = kind_ == Kind::Change   ? AdvanceChange(seconds)
                    : kind_ == Kind::InTurn ? AdvanceInTurn(seconds)
                                            : AdvanceTogether(seconds);
    // A copy, since the call may cancel this.
    const Callback<void()> call = when_done_;
    // The callback was copied after the change had run, so a change that cancels its own tween
    // leaves nothing to call here.
    if (end == End::Done && call) Guard("end of a tween", call);
    return end;
}

Tween::End Tween::AdvanceChange(double& seconds) {
    if (!target_.Alive()) return End::TargetGone;
    const double taken = std::min(length_ - time_, seconds);
    time_ += taken;
    seconds -= taken;
    // A length of 0 is done at once, and takes the 1 below instead of dividing 0 by 0.
    const bool done = time_ >= length_;
    const bool came_through = Guard("tween", [&] {
        // Called at the first step after the delay, not when the tween is built, so the start
        // value is the one of that moment.
        if (!change_) change_ = begin_();
        change_(easing_(done ? 1 : static_cast<float>(time_ / length_)));
    });
    // A change that fails ends like one whose target is gone: it isn't tried again, and WhenDone
    // isn't called.
    if (!came_through) return End::TargetGone;
    return done ? End::Done : End::NotYet;
}

Tween::End Tween::AdvanceInTurn(double& seconds) {
    while (ends_.size() < parts_.size()) {
        // The number of ends is also the index of the part at work. What a part leaves goes to the
        // next in the same frame: given 0.25, a part of 0.1 leaves 0.15.
        const End end = parts_[ends_.size()].Advance(seconds);
        if (end == End::NotYet) return end;
        ends_.push_back(end);
    }
    const bool any_done = std::find(ends_.begin(), ends_.end(), End::Done) != ends_.end();
    return any_done || parts_.empty() ? End::Done : End::TargetGone;
}

Tween::End Tween::AdvanceTogether(double& seconds) {
    ends_.resize(parts_.size(), End::NotYet);
    double left = seconds;  // by the part that takes longest
    for (size_t i = 0; i < parts_.size(); ++i) {
        if (ends_[i] != End::NotYet) continue;
        // Each part gets the full time. If two parts end after 0.1 and 0.2 of a given 0.5, they
        // leave 0.4 and 0.3, and 0.3 is what the whole leaves.
        double own = seconds;
        ends_[i] = parts_[i].Advance(own);
        left = std::min(left, own);
    }
    seconds = left;
    if (std::find(ends_.begin(), ends_.end(), End::NotYet) != ends_.end()) return End::NotYet;
    const bool any_done = std::find(ends_.begin(), ends_.end(), End::Done) != ends_.end();
    return any_done || parts_.empty() ? End::Done : End::TargetGone;
}

// The change_ function stays, as it may be the very one that is running.
void Tween::Cancel() {
    target_ = {};
    when_done_ = nullptr;
    for (Tween& part : parts_) part.Cancel();
}

bool Tween::Concerns(const LifeMark& target) const {
    return (kind_ == Kind::Change && target_ == target) ||
           std::any_of(parts_.begin(), parts_.end(),
                       [&](const Tween& part) { return part.Concerns(target); });
}

Tween InTurn(std::vector<Tween> parts) {
    return {Tween::Kind::InTurn, std::move(parts)};
}

Tween Together(std::vector<Tween> parts) {
    return {Tween::Kind::Together, std::move(parts)};
}

// ---- kinds of change

Tween MoveTo(SceneObject& object, Vec3 position, float seconds) {
    return ChangeTo<&SceneObject::LocalPosition, &SceneObject::SetLocalPosition>(object, position, seconds);
}

Tween MoveToWorld(SceneObject& object, Vec3 position, float seconds) {
    return ChangeTo<&SceneObject::Position, &SceneObject::SetPosition>(object, position, seconds);
}

Tween ScaleTo(SceneObject& object, Vec3 scale, float seconds) {
    return ChangeTo<&SceneObject::LocalScale, &SceneObject::SetLocalScale>(object, scale, seconds);
}

Tween JumpTo(SceneObject& object, Vec3 position, float height, int hops, float seconds) {
    return {object, seconds, [=, &object] {
                return [=, &object, from = object.LocalPosition()](float progress) {
                    const float hop = progress * static_cast<float>(std::max(1, hops));
                    // Goes from 0 to 1 within each hop; the lift below is greatest at 0.5, where
                    // it equals height. With 2 hops that is at progress 0.25 and 0.75. At progress
                    // 1 it's 0, so the object lands exactly on position.
                    const float part = hop - std::floor(hop);
                    const Vec3 lift = {0, 4 * height * part * (1 - part), 0};
                    object.SetLocalPosition(Lerp(from, position, progress) + lift);
                };
            }};
}

Tween ShakeRotation(SceneObject& object, Vec3 degrees, int swings, float seconds, ShakeStrength strength) {
    return {object, seconds, [=, &object] {
                return [=, &object, from = object.LocalRotation()](float progress) {
                    // Sets the exact start again, since a constant shake doesn't die down and the
                    // axes needn't meet at 0.
                    if (progress >= 1) return object.SetLocalRotation(from);
                    const float angle = progress * static_cast<float>(swings) * std::numbers::pi_v<float>;
                    const float size = strength == ShakeStrength::Fading ? 1 - progress : 1;
                    // The axes swing at different rates, so that it looks like chance.
                    const Vec3 swing = {degrees.x * std::sin(angle), degrees.y * std::sin(angle * 1.3f + 1),
                                        degrees.z * std::sin(angle * 0.7f + 2)};
                    object.SetLocalRotation(from * Quaternion::FromEuler(swing * size));
                };
            }};
}

// ---- playing

class TweenPlayer : public Component {
  public:
    TweenPlayer() { Runtime::Current().Plug(Phase::Animation, Bind<&TweenPlayer::Advance>(this)); }
    TweenPlayer(const TweenPlayer&) = delete;

    int64_t Play(Tween tween) {
        // Numbers start at 1, which leaves 0 for stopped tweens. Each one has its own allocation,
        // so that a callback may play another tween, and make the vector grow, while Advance holds
        // a reference to this one.
        playing_.push_back(
            std::make_unique<Playing>(Playing{++last_number_, std::move(tween), {}, World::Share()}));
        return last_number_;
    }

    bool IsPlaying(int64_t number) const {
        return std::any_of(playing_.begin(), playing_.end(),
                           [&](const auto& one) { return one->number == number; });
    }

    // Only marks them: one of them may be at work.
    template <class Condition>
    void Stop(Condition condition) {
        for (const auto& one : playing_) {
            if (!one->number || !condition(*one)) continue;
            one->number = 0;
            one->tween.Cancel();
        }
    }
    void StopOne(int64_t number) {
        Stop([&](const Playing& one) { return one.number == number; });
    }
    // Stops the whole tween, even if only one part concerns the target; its other parts stop as
    // well.
    void StopOf(const LifeMark& target) {
        Stop([&](const Playing& one) { return one.tween.Concerns(target); });
    }
    void StopAll() {
        Stop([](const Playing&) { return true; });
    }

  private:
    struct Playing {
        int64_t number;  // 0 once it is stopped
        Tween tween;
        FrameTimer timer;
        std::shared_ptr<World> world;
    };

    void Advance() {
        // Tweens that a callback starts wait for the next frame.
        const size_t count = playing_.size();
        for (size_t i = 0; i < count; ++i) {
            Playing& one = *playing_[i];
            if (!one.number) continue;
            // A tween runs in the world that was current when it was played.
            const WorldScope scope(one.world);
            double seconds = one.timer.Delta();
            if (one.tween.Advance(seconds) != Tween::End::NotYet) one.number = 0;
        }
        std::erase_if(playing_, [](const auto& one) { return !one->number; });
    }

    int64_t last_number_ = 0;
    std::vector<std::unique_ptr<Playing>> playing_;
};

int64_t PlayTween(Tween tween) {
    return KeptComponent<TweenPlayer>().Play(std::move(tween));
}

void StopTween(int64_t number) {
    KeptComponent<TweenPlayer>().StopOne(number);
}

void StopTweensOf(const Referable& target) {
    KeptComponent<TweenPlayer>().StopOf(target.Life());
}

void StopAllTweens() {
    KeptComponent<TweenPlayer>().StopAll();
}

bool IsTweenPlaying(int64_t number) {
    // Stopped tweens keep the number 0 until they are removed, so 0 must not be looked up.
    return number && KeptComponent<TweenPlayer>().IsPlaying(number);
}

}  // namespace engine
