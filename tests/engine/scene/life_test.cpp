// When the hooks of components run: the order that screens, pools and singletons rely on.

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "tests/engine/scene/recorder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Builds small trees of Recorder components, changes them from outside or from within their own
// hooks, and compares the exact order of the lines written. Outside a scene builder, create, show,
// hide and destroy are written inside the call that causes them, while starts, steps, queued loads
// and deferred destroys wait for Runtime::Frame. The recorders of a test share one story, so Take
// has to empty it between stages, or old lines count in the next comparison.
constexpr double fixed_step = 0.02;

class Life : public testing::Test {
  protected:
    Recorder& Add(SceneObject& object) { return object.Add<Recorder>(story); }
    Recorder& Add(const std::string& name) { return Add(SceneObject::Make(name)); }
    Recorder& Add(const std::string& name, Recorder& parent) {
        return Add(SceneObject::Make(name, parent.Object()));
    }

    // Must stay above runtime: members are destroyed in reverse order, and the runtime's
    // destructor still runs hooks that write here.
    Story story;
    Runtime runtime;
};

TEST_F(Life, HooksFollowTheOrderFromShowToQuit) {
    // LoadScene only queues, so this builder runs inside the Frame below. No hook runs until it
    // returns, which lets mail be switched off before it's ever created.
    runtime.DefineScene("hall", [&](Scene&) {
        Recorder& canvas = Add("canvas");
        Add("mail", canvas).Object().SetActive(false);
        Add("shop", canvas);
        EXPECT_THAT(story, IsEmpty()) << "a scene appears when it's complete";
    });
    const auto loaded = runtime.LoadScene("hall");
    loaded->WhenDone([&] { story.push_back("loaded"); });
    EXPECT_FALSE(loaded->Done());
    runtime.Frame(fixed_step);
    EXPECT_THAT(Take(story), ElementsAre("canvas.create", "canvas.show", "shop.create", "shop.show", "loaded",
                                         "canvas.start", "shop.start", "canvas.step", "shop.step",
                                         "canvas.late", "shop.late"));

    SceneObject& canvas = *runtime.FindScene("hall")->Find("canvas");
    SceneObject& mail = *canvas.Find("mail");
    mail.SetActive(true);
    EXPECT_THAT(Take(story), ElementsAre("mail.create", "mail.show")) << "inside the call";
    mail.SetActive(true);
    EXPECT_THAT(Take(story), IsEmpty()) << "no change";
    runtime.Frame(fixed_step);
    // mail was made before shop but steps after it, because it appeared later. Its start comes
    // after this frame's fixed steps, so it has no fixed line yet.
    EXPECT_THAT(Take(story), ElementsAre("canvas.fixed", "shop.fixed", "mail.start", "canvas.step",
                                         "shop.step", "mail.step", "canvas.late", "shop.late", "mail.late"));

    canvas.SetActive(false);
    // Hiding walks the tree backwards: the last child first, the parent at the end.
    EXPECT_THAT(Take(story), ElementsAre("shop.hide", "mail.hide", "canvas.hide"));
    // canvas has hidden mail already, so nothing is written, but the flag is kept: when canvas
    // returns, shop is shown and mail isn't.
    mail.SetActive(false);
    runtime.Frame(fixed_step);
    EXPECT_THAT(Take(story), IsEmpty()) << "only its own flag, and no steps";
    canvas.SetActive(true);
    EXPECT_THAT(Take(story), ElementsAre("canvas.show", "shop.show")) << "no second creation";

    Add("game").Object().KeepAcrossScenes();
    Take(story);
    // Unloading hides the whole tree before it destroys the first object. mail is switched off and
    // gets no hide, but it was created once, so it gets its destroy. game has left the scene and
    // starts in the same frame.
    const auto unloaded = runtime.UnloadScene("hall");
    runtime.Frame(0);
    EXPECT_TRUE(unloaded->Succeeded());
    EXPECT_THAT(Take(story), ElementsAre("shop.hide", "canvas.hide", "shop.destroy", "mail.destroy",
                                         "canvas.destroy", "game.start", "game.step", "game.late"));

    // Quit only leaves a request: the quit hook comes in the next frame, after late. Later frames
    // still step but don't repeat it.
    runtime.Quit();
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("game.step", "game.late", "game.quit"));
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("game.step", "game.late")) << "quits once";
}

// inner is made last, so the objects of this block go to it and not to the fixture's runtime. When
// it ends, the quit hooks run first, then the scenes go in reverse order of loading, with the kept
// one last.
TEST_F(Life, ARuntimeThatEndsQuitsAndDestroysEverything) {
    {
        Runtime inner;
        Add("kept").Object().KeepAcrossScenes();
        inner.DefineScene("", [&](Scene& scene) { Add(scene.Name()); });
        inner.LoadScene("first");
        inner.LoadScene("second");
        inner.Frame(0);
        // What a hook makes on the way out lives in the scenes that are left.
        inner.FindScene("first")->Find("first")->Get<Recorder>()->on["destroy"] = [&] { Add("late"); };
        Take(story);
    }
    // late is made after the quit hooks and never sees a frame, so it has neither quit nor start.
    // It's newer than kept and therefore goes first.
    EXPECT_THAT(story, ElementsAre("kept.quit", "first.quit", "second.quit", "second.hide", "second.destroy",
                                   "first.hide", "first.destroy", "late.create", "late.show", "late.hide",
                                   "kept.hide", "late.destroy", "kept.destroy"));
}

TEST_F(Life, WhatAppearsInAFrameStartsBeforeItsEndOfFrameRoutines) {
    // Shown by a late step, by layout, and by an end-of-frame routine.
    struct Opener : Component {
        Routine Open(std::function<void()> open) {
            co_await EndOfFrame();
            open();
        }
        void OnLateStep() override { late(); }
        std::function<void()> late = [] {};
    };
    const auto fill = [&](Recorder& list) {
        list.on["show"] = [&] {
            // The lambda object is gone before the routine goes on, so it captures nothing: self
            // is a parameter and stays with the coroutine.
            list.StartRoutine([](Recorder& self) -> Routine {
                co_await EndOfFrame();
                self.Note("fill");
            }(list));
        };
        list.Object().SetActive(true);
    };
    const auto hidden = [&](const std::string& name) -> Recorder& {
        SceneObject& object = SceneObject::Make(name);
        object.SetActive(false);
        return Add(object);
    };
    Recorder& in_late_step = hidden("a");
    Recorder& in_layout = hidden("b");
    Recorder& in_routine = hidden("c");
    auto& opener = SceneObject::Make("opener").Add<Opener>();
    runtime.Frame(0);

    opener.late = [&] { fill(in_late_step); };
    runtime.Plug(Phase::Layout, [&, once = true]() mutable {
        if (std::exchange(once, false)) fill(in_layout);
    });
    opener.StartRoutine(opener.Open([&] { fill(in_routine); }));
    opener.StartRoutine(opener.Open([&] { story.push_back("next routine"); }));
    runtime.Frame(0);
    opener.late = [] {};
    // a and b appear too late for this frame's step and get only their start. c's routine begins
    // during the end-of-frame routines and waits for the next frame, so there's no c.fill.
    // opener's two routines were started before those of a and b and run first.
    EXPECT_THAT(Take(story),
                ElementsAre("a.create", "a.show", "a.start", "b.create", "b.show", "b.start", "c.create",
                            "c.show", "c.start", "next routine", "a.fill", "b.fill"));
}

TEST_F(Life, DestroyWaitsForTheEndOfTheFrame) {
    Recorder& parent = Add("parent");
    Recorder& child = Add("child", parent);
    runtime.Frame(0);
    const Ref<Recorder> held = child;
    const Ref<SceneObject> object = child.Object();
    // Two requests count as one and change nothing inside the hook: the child is still attached
    // and gets its late hook.
    child.on["step"] = [&] {
        child.Object().Destroy();
        child.Object().Destroy();
        EXPECT_EQ(parent.Object().ChildCount(), 1);
    };
    // Destroys asked for while others run still belong to this frame.
    SceneObject& other = SceneObject::Make("other");
    // The reference holds during the destroy hook and is null after it. other joins while destroys
    // are being carried out and still goes in this frame.
    child.on["destroy"] = [&] {
        EXPECT_TRUE(held);
        other.Destroy();
    };
    const Ref<SceneObject> second = other;
    Take(story);
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("parent.step", "child.step", "parent.late", "child.late",
                                         "child.hide", "child.destroy"));
    EXPECT_EQ(held, nullptr);
    EXPECT_EQ(object, nullptr);
    EXPECT_EQ(second, nullptr);
    EXPECT_EQ(parent.Object().ChildCount(), 0);
}

TEST_F(Life, AHookMayDoAnythingToItsOwnObject) {
    // Each case puts one action into one hook of a, which has b below it, then shows the parent
    // and runs a frame.
    struct Case {
        const char* hook;
        std::function<void(Recorder&)> act;
        Story expected;
    };
    const auto hide = [](Recorder& self) { self.Object().SetActive(false); };
    const auto blink = [](Recorder& self) {
        // Without this the second show would blink again, without end. The running action survives
        // because Note calls a copy.
        self.on = {};
        self.Object().SetActive(false);
        self.Object().SetActive(true);
    };
    const auto destroy = [](Recorder& self) { self.Object().DestroyNow(); };
    const auto destroy_parent = [](Recorder& self) { self.Object().Parent()->DestroyNow(); };
    const auto orphan = [](Recorder& self) { self.Object().SetParent(nullptr); };
    // An object hidden or destroyed in its create hook gets neither show nor hide, and b below it
    // is never created. By the time a starts, b is already shown, so b is hidden and destroyed
    // ahead of a.
    const Case cases[] = {
        {"create", hide, {"a.create"}},
        {"create", destroy, {"a.create", "a.destroy"}},
        {"show", hide, {"a.create", "a.show", "a.hide"}},
        {"show",
         blink,
         {"a.create", "a.show", "a.hide", "a.show", "b.create", "b.show", "a.start", "b.start"}},
        {"show", destroy, {"a.create", "a.show", "a.hide", "a.destroy"}},
        {"show", destroy_parent, {"a.create", "a.show", "a.hide", "a.destroy"}},
        {"show", orphan, {"a.create", "a.show", "b.create", "b.show", "a.start", "b.start"}},
        {"start", hide, {"a.create", "a.show", "b.create", "b.show", "a.start", "b.hide", "a.hide"}},
        {"start",
         destroy,
         {"a.create", "a.show", "b.create", "b.show", "a.start", "b.hide", "a.hide", "b.destroy",
          "a.destroy"}},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.hook + std::string(" -> ") + testing::PrintToString(one.expected));
        SceneObject& parent = SceneObject::Make("parent");
        parent.SetActive(false);
        Recorder& a = Add(SceneObject::Make("a", parent));
        const Ref<Recorder> held = a;
        Add("b", a);
        a.on[one.hook] = [&] { one.act(a); };
        parent.SetActive(true);
        runtime.Frame(0);
        std::erase_if(
            story, [](const std::string& line) { return line.ends_with("step") || line.ends_with("late"); });
        EXPECT_EQ(Take(story), one.expected);
        // held is null where the case has destroyed a. Otherwise a goes here, and the next Take
        // drops the lines this writes.
        if (held) held->Object().DestroyNow();
        Take(story);
    }
}

TEST_F(Life, ADestroyedObjectKeepsItsMemoryAndTakesNothingMore) {
    LogCapture log;
    Recorder& parent = Add("parent");
    Recorder& self = Add("self", parent);
    runtime.Frame(0);
    self.on["step"] = [&] {
        const Ref<Recorder> held = self;
        // References are null at once, but the memory lasts while the hook runs. After this,
        // switching and delayed calls do nothing, and a new parent, child or component throws.
        self.Object().DestroyNow();
        EXPECT_FALSE(held);
        self.Object().SetActive(false);
        self.Object().SetActive(true);
        self.CallLater(0, [&] { story.push_back("called"); });
        EXPECT_THROW(self.Object().SetParent(nullptr), Error);
        EXPECT_THROW(SceneObject::Make("child", self.Object()), Error);
        EXPECT_THROW(self.Object().Add<Recorder>(story), Error);
        self.Object().DestroyNow();
        throw std::runtime_error("after the end");
    };
    Take(story);
    runtime.Frame(0);
    runtime.Frame(0);
    EXPECT_THAT(story, ElementsAre("parent.step", "self.step", "self.hide", "self.destroy", "parent.late",
                                   "parent.step", "parent.late"));
    EXPECT_EQ(log.Count(LogLevel::Error, "Recorder.OnStep at parent/self: after the end"), 1);
}

TEST_F(Life, AnObjectDestroyedWhileItHidesIsStillHiddenFirst) {
    Recorder& canvas = Add("canvas");
    Recorder& screen = Add("screen", canvas);
    // screen hides before canvas, so canvas is destroyed before its own hide hook has run. Its
    // destroy hook has to wait for that hide.
    screen.on["hide"] = [&] { canvas.Object().DestroyNow(); };
    Take(story);
    canvas.Object().SetActive(false);
    EXPECT_THAT(story, ElementsAre("screen.hide", "screen.destroy", "canvas.hide", "canvas.destroy"));
}

TEST_F(Life, HidingCanSaveWhatIsBelowADestroyedObject) {
    Recorder& pool = Add("pool");
    Recorder& screen = Add("screen");
    Recorder& cell = Add("cell", screen);
    // Nothing is destroyed until the hide hooks are through, so cell can still move. Under pool
    // it's visible again and gets its show, and only screen is left to destroy.
    screen.on["hide"] = [&] { cell.Object().SetParent(&pool.Object()); };
    Take(story);
    screen.Object().DestroyNow();
    EXPECT_THAT(Take(story), ElementsAre("cell.hide", "screen.hide", "cell.show", "screen.destroy"));
    runtime.Frame(0);
    EXPECT_EQ(cell.Object().Path(), "pool/cell");
}

TEST_F(Life, AFailingHookCostsNobodyElseAnything) {
    LogCapture log;
    Recorder& canvas = Add("canvas");
    Recorder& bad = Add("bad", canvas);
    Recorder& good = Add("good", canvas);
    runtime.Frame(fixed_step);
    const char* hooks[] = {"fixed", "step", "late", "hide", "show", "destroy"};
    const char* names[] = {"OnFixedStep", "OnStep", "OnLateStep", "OnHide", "OnShow", "OnDestroy"};
    for (const char* hook : hooks) {
        bad.on[hook] = [] { Throw(ErrorKind::NullReference, "no mail"); };
    }
    Take(story);
    runtime.Frame(fixed_step);
    // Hide comes here and again in DestroyNow, so it's logged twice and the other hooks once.
    canvas.Object().SetActive(false);
    canvas.Object().SetActive(true);
    canvas.Object().DestroyNow();
    for (const char* hook : hooks) {
        EXPECT_THAT(story, testing::Contains(std::string("good.") + hook)) << hook;
    }
    for (const char* name : names) {
        const std::string line = std::string("Recorder.") + name + " at canvas/bad: no mail (null reference)";
        EXPECT_EQ(log.Count(LogLevel::Error, line), name == std::string("OnHide") ? 2 : 1) << line;
    }
    EXPECT_FALSE(good.Life().Alive());
}

TEST_F(Life, ADisabledComponentIsCreatedButNotShown) {
    SceneObject& object = SceneObject::Make("a");
    object.SetActive(false);
    Recorder& part = Add(object);
    // Activating the object then brings create alone, and the frame adds no start or step.
    part.SetEnabled(false);
    object.SetActive(true);
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("a.create"));
    part.SetEnabled(true);
    part.SetEnabled(true);
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("a.show", "a.start", "a.step", "a.late"));
    part.SetEnabled(false);
    EXPECT_THAT(Take(story), ElementsAre("a.hide"));
    EXPECT_FALSE(part.Visible());
}

// Each start makes an object that wants to start, and each destroy one that wants to be destroyed.
// A frame that went on until none was left would never return, so coming back from both calls is
// the check.
TEST_F(Life, ObjectsThatBringForthOthersForEverDoNotHangTheFrame) {
    struct Hydra : Component {
        void OnStart() override { SceneObject::Make("head").Add<Hydra>(); }
        void OnDestroy() override { SceneObject::Make("head").Add<Hydra>().Object().Destroy(); }
    };
    SceneObject::Make("hydra").Add<Hydra>().Object().Destroy();
    runtime.Frame(0);
    runtime.Frame(0);
}

}  // namespace
}  // namespace engine
