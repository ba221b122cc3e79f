#include "engine/animation/tween.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/animation/figure.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"

namespace engine {
namespace {

class Tweens : public testing::Test {
  protected:
    void Done() { ++done; }
    Callback<void()> CountDone() { return Bind<&Tweens::Done>(this); }

    Runtime runtime;
    SceneObject& object = SceneObject::Make("object");
    int done = 0;
};

TEST_F(Tweens, EachKindOfChangeArrivesInItsTime) {
    const struct {
        const char* name;
        Tween tween;
        Vec3 half;  // where the object is after half of the time
    } cases[] = {
        {"move", MoveTo(object, {4, 0, 0}, 1), {2, 0, 0}},
        {"in the world", MoveToWorld(object, {4, 0, 0}, 1), {2, 0, 0}},
        {"eased", MoveTo(object, {4, 0, 0}, 1).Ease(easing::InQuad), {1, 0, 0}},
        {"one hop", JumpTo(object, {4, 0, 0}, 3, 1, 1), {2, 3, 0}},
        {"two hops", JumpTo(object, {4, 0, 0}, 3, 2, 1), {2, 0, 0}},
        {"in turn", InTurn({MoveTo(object, {0, 2, 0}, 0.5f), MoveTo(object, {4, 0, 0}, 0.5f)}), {0, 2, 0}},
        {"late", MoveTo(object, {4, 0, 0}, 0.5f).After(0.5f), {0, 0, 0}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        object.SetLocalPosition({});
        done = 0;
        PlayTween(Tween(one.tween).WhenDone(CountDone()));
        EXPECT_EQ(object.LocalPosition(), Vec3());
        runtime.Frame(0.5);
        EXPECT_NEAR(Distance(object.LocalPosition(), one.half), 0, 1e-5);
        EXPECT_EQ(done, 0);
        runtime.Frame(0.5);
        EXPECT_EQ(object.LocalPosition(), Vec3(4, 0, 0));
        EXPECT_EQ(done, 1);
        runtime.Frame(1);
        EXPECT_EQ(done, 1);
    }
}

TEST_F(Tweens, FadeWhatHasAnOpacity) {
    auto& figure = object.Add<Figure>();
    PlayTween(FadeTo(figure, 0, 1));
    runtime.Frame(0.25);
    EXPECT_EQ(figure.Opacity(), 0.75f);
}

TEST_F(Tweens, AShakeEndsAsItBegan) {
    const Quaternion before = Quaternion::FromEuler({10, 20, 30});
    object.SetLocalRotation(before);
    PlayTween(ShakeRotation(object, {5, 5, 5}, 6, 0.2f, ShakeStrength::Constant));
    runtime.Frame(0.05);
    EXPECT_NE(object.LocalRotation(), before);
    runtime.Frame(0.2);
    EXPECT_EQ(object.LocalRotation(), before);
}

TEST_F(Tweens, EndSilentlyWithTheirTargetOrWhenTheyFail) {
    SceneObject& other = SceneObject::Make("other");
    PlayTween(MoveTo(object, {1, 0, 0}, 1).WhenDone(CountDone()));
    PlayTween(Together({MoveTo(object, {1, 0, 0}, 1), MoveTo(other, {1, 0, 0}, 1)}).WhenDone(CountDone()));
    const LogCapture log;
    PlayTween(Tween(other, 1, [] {
                  return [](float) { throw std::runtime_error("broken"); };
              }).WhenDone(CountDone()));
    runtime.Frame(0.5);
    EXPECT_EQ(log.Count(LogLevel::Error, "broken"), 1);
    object.DestroyNow();
    runtime.Frame(0.5);
    EXPECT_EQ(done, 1) << "of the two together, one has arrived";
    EXPECT_EQ(other.LocalPosition(), Vec3(1, 0, 0));
    EXPECT_EQ(log.Count(LogLevel::Error), 1);
}

TEST_F(Tweens, StoppedOnesLeaveThingsWhereTheyAre) {
    const int64_t first = PlayTween(MoveTo(object, {4, 0, 0}, 1).WhenDone(CountDone()));
    runtime.Frame(0.5);
    StopTween(first);
    StopTween(first);
    EXPECT_FALSE(IsTweenPlaying(first));
    runtime.Frame(0.5);
    EXPECT_EQ(object.LocalPosition(), Vec3(2, 0, 0));

    // From inside one of its own parts.
    PlayTween(InTurn({MoveTo(object, {0, 0, 0}, 0.1f).WhenDone([this] { StopTweensOf(object); }),
                      MoveTo(object, {9, 0, 0}, 0.1f)})
                  .WhenDone(CountDone()));
    runtime.Frame(1);
    EXPECT_EQ(object.LocalPosition(), Vec3());
    EXPECT_EQ(done, 0);
}

TEST_F(Tweens, WhatBeginsInAFrameStandsStillInIt) {
    class Starter : public Component {
      public:
        void OnStart() override { PlayTween(MoveTo(Object(), {1, 0, 0}, 1)); }
    };
    object.Add<Starter>();
    runtime.Frame(0.5);
    EXPECT_EQ(object.LocalPosition(), Vec3());
    runtime.Frame(0.25);
    EXPECT_EQ(object.LocalPosition(), Vec3(0.25f, 0, 0));
}

TEST(TweensAtTheEnd, MayBeStoppedFromTheLastHooks) {
    class Label : public Component {
      public:
        void OnShow() override { PlayTween(MoveTo(Object(), {1, 0, 0}, 1)); }
        void OnHide() override { StopTweensOf(Object()); }
    };
    Runtime runtime;
    SceneObject::Make("label").Add<Label>();
    SceneObject& kept = SceneObject::Make("kept");
    kept.KeepAcrossScenes();
    kept.Add<Label>();
    runtime.Frame(0.5);
    EXPECT_EQ(kept.LocalPosition(), Vec3(0.5f, 0, 0));
}

}  // namespace
}  // namespace engine
