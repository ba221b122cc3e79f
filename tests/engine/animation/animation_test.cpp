#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/animation/animation_controller.h"
#include "engine/animation/figure.h"
#include "engine/animation/particle_effect.h"
#include "engine/core/log.h"
#include "tests/engine/scene/recorder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Animation : public testing::Test {
  protected:
    void Listen(AnimationController& controller) {
        controller.entered.Add([this](const std::string& state) { story.push_back("enter " + state); });
        controller.left.Add([this](const std::string& state) { story.push_back("leave " + state); });
        controller.ended.Add([this](const std::string& state) { story.push_back("end " + state); });
        controller.events.Add([this](const AnimationEvent& event) { story.push_back(event.method); });
    }

    Story story;
    Runtime runtime;
    SceneObject& object = SceneObject::Make("object");
};

TEST_F(Animation, WithoutArtEveryStateLastsASecond) {
    auto& controller = object.Add<AnimationController>();
    Listen(controller);
    controller.Play("stand");
    EXPECT_TRUE(controller.IsPlaying("stand"));
    EXPECT_THAT(story, IsEmpty()) << "never inside the call";
    for (int i = 0; i < 9; ++i) runtime.Frame(0.1);
    EXPECT_THAT(Take(story), ElementsAre("enter stand"));
    runtime.Frame(0.1);
    EXPECT_THAT(Take(story), ElementsAre("end stand"));
    runtime.Frame(1.5);
    EXPECT_NEAR(controller.NormalizedTime(), 2.5, 1e-6);
    EXPECT_THAT(story, IsEmpty());

    controller.Play("stand", 0, 0);
    EXPECT_EQ(controller.NormalizedTime(), 0) << "plays again from the start";
    controller.SetSpeed(0);
    runtime.Frame(5);
    EXPECT_EQ(controller.NormalizedTime(), 0);
}

TEST_F(Animation, DefinedStatesFollowTheirTable) {
    auto& controller = object.Add<AnimationController>();
    Listen(controller);
    controller.Define({.name = "idle", .clip = {.length = 0.5f, .wrap = Wrap::Loop}});
    controller.Define({.name = "enter",
                       .clip = {.length = 2, .events = {{"Land", 1.5f}, {"EndEvent", -1}}},
                       .next = "idle"});
    controller.Define({.name = "dark", .clip = {.length = 100}, .layer = 1});
    controller.Define({.name = "glow", .layer = 1});
    controller.PlayWhen("play_enter_animation", 1, "enter");
    runtime.Frame(0);
    runtime.Frame(1);
    EXPECT_THAT(Take(story), ElementsAre("enter idle", "enter dark", "end idle", "end idle"));

    const LogCapture log;
    controller.Play("no such state");
    EXPECT_EQ(log.Count(LogLevel::Warning, "no such state"), 1);
    controller.SetInteger("play_enter_animation", 1);
    controller.SetInteger("play_enter_animation", 1);
    controller.Play(StateHash("glow"));
    EXPECT_EQ(controller.Current(0), "enter");
    EXPECT_EQ(controller.Current(1), "glow");
    controller.SetStateSpeed("enter", 2);
    runtime.Frame(0.5);
    EXPECT_THAT(Take(story), ElementsAre("leave idle", "enter enter", "leave dark", "enter glow"));
    EXPECT_EQ(controller.NormalizedTime(), 0.5);
    runtime.Frame(0.5);
    EXPECT_THAT(Take(story),
                ElementsAre("Land", "EndEvent", "end enter", "end glow", "leave enter", "enter idle"));
}

TEST_F(Animation, AHiddenControllerKeepsItsState) {
    auto& controller = object.Add<AnimationController>();
    controller.Play("banner", 0, 0.25);
    runtime.Frame(0.25);
    object.SetActive(false);
    runtime.Frame(3);
    object.SetActive(true);
    EXPECT_TRUE(controller.IsPlaying("banner"));
    EXPECT_NEAR(controller.NormalizedTime(), 0.5, 1e-6);
}

TEST_F(Animation, AListenerMayDestroyTheAnimatedObject) {
    auto& controller = object.Add<AnimationController>();
    controller.Define({.name = "die", .clip = {.events = {{"Bury", 0.5f}, {"Never", 0.6f}}}});
    controller.Play("die");
    Listen(controller);
    controller.events.Add([this](const AnimationEvent&) { object.DestroyNow(); });
    runtime.Frame(2);
    EXPECT_THAT(Take(story), ElementsAre("enter die", "Bury"));
}

TEST_F(Animation, AFigureCompletesEachLoopOfAnyAnimation) {
    auto& figure = object.Add<Figure>();
    figure.Define("show", 0.5f, {{"drum", 0.25f, 1}});
    figure.events.Add([this](const AnimationEvent& event) {
        story.push_back(event.method + std::to_string(event.number));
    });
    figure.completed.Add([this](const FigureTrack& track) { story.push_back(track.Name()); });

    // The usual chain: one shot, and then the next animation from inside its completion.
    figure.Play("show").completed.Add([&] { figure.Play("stand", Wrap::Loop); });
    EXPECT_THAT(story, IsEmpty());
    runtime.Frame(0.5);
    EXPECT_THAT(Take(story), ElementsAre("drum1", "show"));
    runtime.Frame(2);
    EXPECT_THAT(Take(story), ElementsAre("stand", "stand"));

    figure.Play("");
    runtime.Frame(0.01);
    EXPECT_THAT(Take(story), ElementsAre("")) << "nothing to play completes at once";
    figure.Play("animation", Wrap::Once, 1);
    figure.ClearTracks();
    runtime.Frame(2);
    EXPECT_THAT(story, IsEmpty());
    EXPECT_EQ(&figure.Bone("hand"), &figure.Bone("hand"));
}

TEST_F(Animation, EffectsRunForTheirTimeWithTheirChildren) {
    SceneObject& child = SceneObject::Make("child", object);
    auto& effect = object.Add<ParticleEffect>();
    auto& below = child.Add<ParticleEffect>();
    below.looping = true;
    runtime.Frame(1.25);
    EXPECT_FALSE(effect.IsPlaying());
    EXPECT_TRUE(below.IsPlaying());
    effect.Stop();
    EXPECT_FALSE(below.IsPlaying());
    effect.Play();
    EXPECT_TRUE(effect.IsPlaying() && below.IsPlaying());
    effect.Emit({1, 2, 3}, 90);
    EXPECT_EQ(effect.EmittedCount(), 1u);
    runtime.Frame(1);
    EXPECT_EQ(effect.EmittedCount(), 0u);
}

}  // namespace
}  // namespace engine
