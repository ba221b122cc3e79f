/*
 * Checks the frame loop and the scene list of a Runtime from outside. The frame tests feed chosen
 * seconds to Frame, or let Run measure real time, and compare what plugged systems, hooks and the
 * clock report. The scene tests queue loads and unloads, which take effect in the next Frame in
 * the order of the calls, and then look at which scenes and objects are left.
 */
#include "engine/scene/runtime.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "tests/engine/scene/recorder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

TEST(Frame, RunsItsPhasesInOrder) {
    Story story;
    Runtime runtime;
    Recorder& part = SceneObject::Make("part").Add<Recorder>(story);
    runtime.Frame(0);
    // Plugged in the reverse of the order in which they run, so the result can only come from the
    // phase.
    const std::pair<Phase, const char*> phases[] = {
        {Phase::Draw, "draw"},         {Phase::LayoutAgain, "layout again"}, {Phase::Layout, "layout"},
        {Phase::Entities, "entities"}, {Phase::Animation, "animation"},      {Phase::Pointer, "pointer"},
        {Phase::Input, "input"},
    };
    for (const auto& [phase, name] : phases) {
        runtime.Plug(phase, [&story, name = name] { story.push_back(name); });
    }
    MainThread::Post([&] { story.push_back("posted"); });
    part.CallLater(0, [&] { story.push_back("call"); });
    part.StartRoutine([](Story& story) -> Routine {
        co_await EndOfFrame();
        story.push_back("end of frame");
    }(story));
    part.Object().Destroy();
    Take(story);
    runtime.Frame(runtime.Clock().fixed_step);
    EXPECT_THAT(story, ElementsAre("input", "posted", "part.fixed", "pointer", "part.step", "call",
                                   "animation", "entities", "part.late", "layout", "end of frame",
                                   "layout again", "draw", "part.hide", "part.destroy"));
}

TEST(Frame, FixedStepsAreBoundedAndHaveTheirOwnTime) {
    struct Meter : Component {
        void OnFixedStep() override {
            ++steps;
            // Inside a fixed step the clock's delta is the step, while OnStep below sees the
            // scaled time of the whole frame.
            EXPECT_EQ(Runtime::Current().Clock().delta, 0.02);
        }
        void OnStep() override { delta = Runtime::Current().Clock().delta; }
        int steps = 0;
        double delta = 0;
    };
    Runtime runtime;
    Meter& meter = SceneObject::Make("meter").Add<Meter>();
    runtime.Frame(0);
    // Time that doesn't fill a step is carried over: 0.01 gives none and the next 0.01 gives one.
    // 0.1 at half speed is 0.05, so two steps run and 0.01 is left for the following frame. 60
    // seconds give only ten steps, and the rest is dropped, as the 0.02 after it gives one.
    // Negative seconds or scale count as zero.
    const struct {
        double seconds;
        double scale;
        int steps;
    } frames[] = {
        {0.01, 1, 0}, {0.01, 1, 1}, {0.1, 1, 5},  {0.1, 0.5, 2}, {0.01, 1, 1},
        {0.1, 0, 0},  {60, 1, 10},  {0.02, 1, 1}, {-5, 1, 0},    {0.04, -1, 0},
    };
    double total = 0;
    for (const auto& frame : frames) {
        SCOPED_TRACE(frame.seconds);
        meter.steps = 0;
        runtime.SetTimeScale(frame.scale);
        runtime.Frame(frame.seconds);
        EXPECT_EQ(meter.steps, frame.steps);
        const double delta = std::max(0.0, frame.seconds) * std::max(0.0, frame.scale);
        EXPECT_DOUBLE_EQ(meter.delta, delta);
        // The macro evaluates its arguments once, so the sum grows by one delta for each frame.
        EXPECT_DOUBLE_EQ(runtime.Clock().total, total += delta);
    }
}

TEST(Frame, PluggedSystemsComeAndGoAnyTime) {
    LogCapture log;
    Story story;
    Runtime runtime;
    struct System {
        void Run() {
            story.push_back(name);
            action();
        }
        Story& story;
        std::string name;
        std::function<void()> action = [] {};
    };
    System first{story, "first"}, second{story, "second"}, third{story, "third"};
    const auto plug = [&](System& system) { runtime.Plug(Phase::Draw, Bind<&System::Run>(&system)); };
    const auto unplug = [&](System& system) { runtime.Unplug(Phase::Draw, Bind<&System::Run>(&system)); };
    plug(first);
    plug(second);
    // Changes the list while it's being run: second is removed before its turn and stays silent,
    // and third joins in the same frame. The failure afterwards is logged and doesn't keep third
    // from running.
    first.action = [&] {
        unplug(first);
        unplug(second);
        plug(third);
        throw std::runtime_error("no picture");
    };
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(story, ElementsAre("first", "third", "third"));
    EXPECT_EQ(log.Count(LogLevel::Error, "no picture"), 1);
}

TEST(Frame, CannotRunInsideAHook) {
    LogCapture log;
    Story story;
    Runtime runtime;
    SceneObject& object = SceneObject::Make("a");
    object.SetActive(false);
    Recorder& part = object.Add<Recorder>(story);
    // One nested frame is tried outside a frame, from SetActive, and one inside it, from the step.
    // Both fail as errors of their hook, so each hook is still written once.
    part.on["show"] = part.on["step"] = [&] { runtime.Frame(); };
    object.SetActive(true);
    runtime.Frame();
    EXPECT_THAT(story, ElementsAre("a.create", "a.show", "a.start", "a.step", "a.late"));
    EXPECT_EQ(log.Count(LogLevel::Error, "inside a hook"), 2);
}

TEST(Frame, RunsInRealTimeUntilDoneOrQuit) {
    Story story;
    Runtime runtime;
    const auto begin = std::chrono::steady_clock::now();
    // Six frames have five gaps between them, and at 0.01 seconds each that makes the 0.05
    // expected below.
    runtime.Run([&] { return runtime.Clock().frame == 6; }, 100);
    const std::chrono::duration<double> taken = std::chrono::steady_clock::now() - begin;
    EXPECT_GE(taken.count(), 0.05);
    EXPECT_GE(runtime.Clock().real_total, 0.05);
    EXPECT_LE(runtime.Clock().real_total, taken.count() + 0.01);

    // The condition given to Run is never true, so only Quit ends it, and not before the frame has
    // finished with late and quit.
    SceneObject::Make("a").Add<Recorder>(story).on["step"] = [&] { runtime.Quit(); };
    runtime.Run([] { return false; });
    EXPECT_THAT(story, ElementsAre("a.create", "a.show", "a.start", "a.step", "a.late", "a.quit"));
}

// A text that appears while a page is made mustn't be gone when that is done.
TEST(Frame, AFrameThatTakesLongIsNotTheEndOfWhatAppearsInIt) {
    constexpr auto long_time = std::chrono::milliseconds(600);
    Story story;
    Runtime runtime;
    Recorder& text = SceneObject::Make("text").Add<Recorder>(story);
    bool is_seen = true;
    text.on["start"] = [&] {
        // The sleep makes the next frame come 0.6 seconds later, which taken in full would be past
        // this delay of 0.5. Run therefore has to pass on less than it measured, while real_total
        // keeps the whole. A direct Frame(1) isn't shortened and makes the call due.
        text.CallLater(0.5f, [&] { is_seen = false; });
        std::this_thread::sleep_for(long_time);
    };
    runtime.Run([&] { return runtime.Clock().frame == 2; });
    EXPECT_TRUE(is_seen);
    EXPECT_GE(runtime.Clock().real_total, 0.6) << "but real time counts";
    runtime.Frame(1);
    EXPECT_FALSE(is_seen);
}

TEST(Scenes, ABuilderMayServeAWholeFolder) {
    Runtime runtime;
    std::vector<std::string> built;
    // A name that ends in a slash serves the scenes below it, unless one has a builder of its own.
    // "battle" without the slash isn't below it, and "other/first" has no builder, so neither
    // builds anything.
    runtime.DefineScene("battle/", [&](Scene& scene) { built.push_back(scene.Name()); });
    runtime.DefineScene("battle/last", [&](Scene&) { built.push_back("its own"); });
    for (const char* name : {"battle/first", "battle/last", "battle", "other/first"}) runtime.LoadScene(name);
    runtime.Frame();
    EXPECT_THAT(built, ElementsAre("battle/first", "its own"));
}

TEST(Scenes, ReplaceLeavesOnlyTheNewSceneAndWhatWasKept) {
    LogCapture log;
    Runtime runtime;
    const auto fill = [](Scene& scene) { SceneObject::Make("root of " + scene.Name()); };
    runtime.DefineScene("logo", fill);
    runtime.DefineScene("main", fill);
    runtime.DefineScene("land", fill);
    // Fails after it has made an object, so a half-built scene has to be taken away again.
    runtime.DefineScene("broken", [&](Scene& scene) {
        fill(scene);
        throw std::runtime_error("no table");
    });
    SceneObject& boot = SceneObject::Make("boot");
    runtime.LoadScene("logo");
    runtime.LoadScene("main");
    runtime.Frame();
    EXPECT_EQ(&runtime.ActiveScene(), runtime.FindScene("main"));
    const Ref<SceneObject> in_logo = runtime.FindScene("logo")->Find("root of logo");
    // Goes into the active scene, main, and so has to vanish when that is replaced.
    const Ref<SceneObject> made_later = SceneObject::Make("made later");
    ASSERT_TRUE(in_logo);

    // Nothing to load: the old scenes stay.
    const auto unknown = runtime.LoadScene("nowhere", Runtime::Load::Replace);
    const auto not_loaded = runtime.UnloadScene("nowhere");
    runtime.Frame();
    EXPECT_EQ(unknown->Status(), Operation::State::Failed);
    EXPECT_EQ(not_loaded->Status(), Operation::State::Failed);
    EXPECT_TRUE(in_logo);

    const auto broken = runtime.LoadScene("broken");
    runtime.Frame();
    EXPECT_EQ(broken->Status(), Operation::State::Failed);
    EXPECT_EQ(log.Count(LogLevel::Error, "no table"), 1);
    EXPECT_EQ(runtime.FindScene("broken"), nullptr);
    EXPECT_EQ(&runtime.ActiveScene(), runtime.FindScene("main"));

    // Whatever is made while a scene is about to go stays.
    runtime.LoadScene("land");
    runtime.Frame();
    runtime.UnloadScene("land");
    // Must not land in land, although its unloading is only queued so far.
    const Ref<SceneObject> made_meanwhile = SceneObject::Make("made meanwhile");
    runtime.Frame();
    EXPECT_EQ(runtime.FindScene("land"), nullptr);
    EXPECT_TRUE(made_meanwhile);

    // Calls count in their order, also across one frame.
    runtime.LoadScene("logo", Runtime::Load::Replace);
    // All three requests are carried out in one frame. Replace removes the old logo and main with
    // what was in them, the new logo goes right away, and main is built afresh, so its only root
    // is the builder's. In another order logo would stay or main would be missing.
    runtime.UnloadScene("logo");
    runtime.LoadScene("main");
    runtime.Frame();
    EXPECT_FALSE(in_logo);
    EXPECT_FALSE(made_later);
    EXPECT_EQ(runtime.FindScene("logo"), nullptr);
    EXPECT_EQ(runtime.FindScene("main")->Roots().size(), 1u);
    EXPECT_EQ(&boot.Home(), &runtime.KeptScene());

    // With the last loaded scene gone, the kept scene becomes the active one, so new objects still
    // have a home.
    runtime.UnloadScene("main");
    runtime.Frame();
    EXPECT_EQ(&runtime.ActiveScene(), &runtime.KeptScene());
}

}  // namespace
}  // namespace engine
