/*
 * Starts routines and delayed calls on a plain component, runs frames of chosen length and checks
 * in which frame, and in what order, they write to the story. A routine runs at once up to its
 * first wait and then goes on inside Runtime::Frame. Routines end when their owner is hidden,
 * while delayed calls last until it's destroyed. The later tests cover the world in which
 * callbacks run and the rule that an Operation keeps its first outcome.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "tests/engine/scene/recorder.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class Worker : public Component {
  public:
    explicit Worker(Story& story) : story(story) {}

    // A method and not a lambda, because a second Bind of the same method and object finds the
    // same call again in IsCallPending and CancelCall.
    void Tick() { story.push_back("tick"); }
    void Tock() { story.push_back("tock"); }

    // Writes its name each time it goes on.
    Routine Repeat(std::string name, std::function<Routine::Wait()> wait) {
        // Never ends by itself, so the test has to stop it or its owner. The wait comes first:
        // starting it writes nothing.
        while (true) {
            co_await wait();
            story.push_back(name);
        }
    }

    Story& story;
};

class Routines : public testing::Test {
  protected:
    // The frames, counted from 1, in which the routine or call has written something.
    std::vector<int> FramesWithNews(int frames, double seconds) {
        std::vector<int> found;
        for (int frame = 1; frame <= frames; ++frame) {
            runtime.Frame(seconds);
            if (!Take(story).empty()) found.push_back(frame);
        }
        return found;
    }

    Story story;
    Runtime runtime;
    // Needs the runtime and the story declared above it, since members are made in that order.
    Worker& worker = SceneObject::Make("worker").Add<Worker>(story);
};

TEST_F(Routines, EachKindOfWaitEndsInItsFrame) {
    // Frames of 0.25 at half speed add 0.125 of scaled time, so Seconds(0.25) ends in every second
    // frame, while RealSeconds(0.75) ignores the scale and takes three. The condition is first
    // asked in the frame after the wait begins, so its second answer, the true one, falls in frame
    // 2.
    runtime.SetTimeScale(0.5);
    int asked = 0;
    const auto operation = std::make_shared<Operation>();
    const struct {
        const char* name;
        std::function<Routine::Wait()> wait;
        std::vector<int> frames;
    } cases[] = {
        {"next frame", NextFrame, {1, 2, 3, 4, 5, 6}},
        {"end of frame", EndOfFrame, {1, 2, 3, 4, 5, 6}},
        {"scaled seconds", [] { return Seconds(0.25); }, {2, 4, 6}},
        {"no seconds", [] { return Seconds(-1); }, {1, 2, 3, 4, 5, 6}},
        {"real seconds", [] { return RealSeconds(0.75); }, {3, 6}},
        {"a condition", [&] { return Until([&] { return ++asked % 2 == 0; }); }, {2, 4, 6}},
        {"an operation", [&] { return Finished(operation); }, {}},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        worker.StartRoutine(worker.Repeat("x", one.wait));
        EXPECT_THAT(story, IsEmpty());
        EXPECT_EQ(FramesWithNews(6, 0.25), one.frames);
        worker.StopRoutines();
    }
    // Finished waits for the operation to be done, not for success: a failure ends the wait too.
    worker.StartRoutine(worker.Repeat("x", [&] { return Finished(operation); }));
    operation->Fail("no connection");
    EXPECT_EQ(FramesWithNews(1, 0.25), std::vector{1});
}

TEST_F(Routines, RunUpToTheFirstWaitAtOnce) {
    Recorder& opener = SceneObject::Make("opener").Add<Recorder>(story);
    runtime.Frame(0);
    Take(story);
    // The late hook comes before the end of its frame, so the first wait ends in the same frame.
    // The second is asked for during the end-of-frame routines and belongs to the next frame,
    // which isn't run here.
    opener.on["late"] = [&] {
        worker.StartRoutine([](Worker& self) -> Routine {
            self.story.push_back("at once");
            co_await EndOfFrame();
            self.story.push_back("filled");
            co_await EndOfFrame();
            self.story.push_back("a frame later");
        }(worker));
    };
    runtime.Frame(0);
    EXPECT_THAT(Take(story), ElementsAre("opener.step", "opener.late", "at once", "filled"));
}

TEST_F(Routines, EndForGoodWhenTheirOwnerIsHidden) {
    LogCapture log;
    struct Local {
        // Runs when the coroutine is destroyed, so "gone" shows that a stopped routine still
        // cleans up its locals.
        ~Local() { story.push_back("gone"); }
        Story& story;
    };
    const auto wait_for_ever = [](Worker& self) -> Routine {
        const Local local{self.story};
        co_await Until([] { return false; });
    };
    worker.StartRoutine(wait_for_ever(worker));
    worker.Object().SetActive(false);
    EXPECT_THAT(Take(story), ElementsAre("gone"));
    // A hidden owner can't start a routine: the result is 0 and the body never runs, so no further
    // "gone" is written.
    EXPECT_EQ(worker.StartRoutine(wait_for_ever(worker)), 0);
    EXPECT_EQ(log.Count(LogLevel::Warning, "Worker at worker"), 1);
    worker.Object().SetActive(true);

    // One that hides its own owner ends at its next wait.
    worker.StartRoutine([](Worker& self) -> Routine {
        const Local local{self.story};
        co_await NextFrame();
        // A running routine can't be destroyed under its own feet, so it goes on to the next
        // co_await and ends there. Showing the owner again doesn't save it.
        self.Object().SetActive(false);
        self.Object().SetActive(true);
        self.story.push_back("hidden");
        co_await NextFrame();
        self.story.push_back("never");
    }(worker));
    runtime.Frame();
    EXPECT_THAT(Take(story), ElementsAre("hidden", "gone"));
    runtime.Frame();
    EXPECT_THAT(Take(story), IsEmpty());

    // The same for one that destroys it.
    worker.StartRoutine([](Worker& self) -> Routine {
        co_await NextFrame();
        self.Object().DestroyNow();
        co_await NextFrame();
        self.story.push_back("never");
    }(worker));
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(Take(story), IsEmpty());
}

TEST_F(Routines, CanBeStoppedOneByOne) {
    const int64_t first = worker.StartRoutine(worker.Repeat("first", NextFrame));
    worker.StartRoutine(worker.Repeat("second", NextFrame));
    runtime.Frame();
    // The second stop finds nothing and does no harm.
    worker.StopRoutine(first);
    worker.StopRoutine(first);
    runtime.Frame();
    EXPECT_THAT(Take(story), ElementsAre("first", "second", "second"));
}

TEST_F(Routines, AFailureEndsOnlyTheRoutineThatFails) {
    LogCapture log;
    const auto fail = [](Worker& self, bool at_once) -> Routine {
        if (!at_once) co_await NextFrame();
        self.story.at(1000);
    };
    worker.StartRoutine(fail(worker, true));
    worker.StartRoutine(fail(worker, false));
    worker.StartRoutine(worker.Repeat("fine", NextFrame));
    // The condition throws something that isn't a std::exception, which is logged as well. It's
    // asked once and not in the second frame, or the count of three would be four. The return type
    // is needed, because a body that only throws would give void.
    worker.StartRoutine(worker.Repeat("broken", [] { return Until([]() -> bool { throw 1; }); }));
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(story, ElementsAre("fine", "fine"));
    EXPECT_EQ(log.Count(LogLevel::Error, "Worker.routine at worker"), 3);
}

TEST_F(Routines, DelayedCallsRunInTheOrderOfTheirTimesAndSurviveHiding) {
    const auto tick = Bind<&Worker::Tick>(&worker);
    // Added with the longest delay first, to show that the due time decides: 0, then 0.2, then
    // 0.3, all within one frame of 1 second. At time scale 0 not even the call without delay runs.
    worker.CallLater(0.3f, Bind<&Worker::Tock>(&worker));
    worker.CallLater(0.2f, tick);
    worker.CallLater(0, [&] { story.push_back("soon"); });
    worker.Object().SetActive(false);
    EXPECT_THAT(story, IsEmpty());
    runtime.SetTimeScale(0);
    runtime.Frame(1);
    EXPECT_THAT(Take(story), IsEmpty()) << "time stands still";
    runtime.SetTimeScale(1);
    EXPECT_TRUE(worker.IsCallPending(tick));
    runtime.Frame(1);
    EXPECT_THAT(Take(story), ElementsAre("soon", "tick", "tock"));
    EXPECT_FALSE(worker.IsCallPending(tick));

    // A call that comes again by itself, and one whose owner goes.
    worker.CallLater(0, [&] {
        story.push_back("again");
        // Added while calls are running, so it waits for the next frame even with no delay. The
        // owner is destroyed before that, and the call goes with it.
        worker.CallLater(0, Bind<&Worker::Tick>(&worker));
    });
    runtime.Frame();
    EXPECT_THAT(Take(story), ElementsAre("again"));
    worker.Object().DestroyNow();
    runtime.Frame();
    EXPECT_THAT(Take(story), IsEmpty());
}

TEST_F(Routines, RepeatedCallsKeepTheirBeatUntilCancelled) {
    LogCapture log;
    worker.CallEvery(0, 1, Bind<&Worker::Tick>(&worker));
    // The first call is due at 0 and runs in frame 1, at 0.25. The next ones are due at 1, 2 and
    // 3, which are frames 4, 8 and 12: the beat counts from the due time, not from when the call
    // ran, which would give 5 and 9.
    EXPECT_EQ(FramesWithNews(12, 0.25), (std::vector{1, 4, 8, 12}));
    // Time goes from 3 to 5.5 in three frames, so the beats at 4 and 5 are due and the one at 6
    // isn't.
    runtime.Frame(2);
    runtime.Frame(0.25);
    runtime.Frame(0.25);
    EXPECT_THAT(Take(story), ElementsAre("tick", "tick")) << "a long frame loses no beat";

    // With no period it runs once a frame, however long the frame is, and a failure doesn't end
    // it.
    worker.CallEvery(0, 0, [&] {
        story.push_back("fails");
        throw std::runtime_error("each time");
    });
    worker.CancelCall(Bind<&Worker::Tick>(&worker));
    EXPECT_FALSE(worker.IsCallPending(Bind<&Worker::Tick>(&worker)));
    runtime.Frame(5);
    runtime.Frame(5);
    EXPECT_THAT(Take(story), ElementsAre("fails", "fails"));
    EXPECT_EQ(log.Count(LogLevel::Error, "Worker.delayed call at worker: each time"), 2);

    worker.CancelCalls();
    const auto once = Bind<&Worker::Tock>(&worker);
    worker.CallEvery(0, 0, [&] {
        // Cancels the call that is running, which still goes on to its end. Only calls that exist
        // by now are cancelled, so the one added below runs.
        worker.CancelCalls();
        story.push_back("cancels itself");
        worker.CallLater(0, once);
    });
    runtime.Frame();
    runtime.Frame();
    runtime.Frame();
    EXPECT_THAT(Take(story), ElementsAre("cancels itself", "tock"));
}

TEST_F(Routines, EverythingRunsInTheWorldOfItsStarter) {
    const auto battle = std::make_shared<World>();
    int here = 0;
    const auto check = [&] {
        ++here;
        EXPECT_EQ(World::Current(), battle.get());
    };
    {
        const WorldScope scope(battle);
        runtime.Plug(Phase::Layout, check);
        worker.CallLater(0, check);
        worker.StartRoutine([](std::function<void()> check) -> Routine {
            co_await NextFrame();
            check();
            co_await EndOfFrame();
            check();
        }(check));
        const auto operation = std::make_shared<Operation>();
        operation->WhenDone(check);
        // The operation is completed outside the battle, but its handler belongs to the world in
        // which WhenDone was called.
        const WorldScope outside(nullptr);
        operation->Succeed();
    }
    runtime.Frame();
    // One call from the plug, one delayed, two from the routine and one from the operation.
    EXPECT_EQ(here, 5);
    EXPECT_EQ(World::Current(), nullptr);
}

TEST_F(Routines, AnOperationCompletesOnceAndNeverInsideWhenDone) {
    auto operation = std::make_shared<Operation>();
    // Handlers may hold the operation, and drop it.
    operation->WhenDone([&, held = operation] { story.push_back("first"); });
    // The first handler holds the operation that holds it, a cycle that would keep both alive.
    // Succeed has to let go of its handlers after running them, and must bear losing this
    // reference meanwhile.
    operation->WhenDone([&] { operation = nullptr; });
    const std::weak_ptr<Operation> life = operation;
    operation->SetProgress(0.5f);
    operation->Succeed();
    EXPECT_TRUE(life.expired());

    Operation failed;
    failed.Fail("no such file");
    failed.Succeed();
    EXPECT_EQ(failed.Status(), Operation::State::Failed);
    EXPECT_EQ(failed.Problem(), "no such file");
    // The operation is done already, so the handler waits for the next frame and doesn't run
    // inside this call.
    failed.WhenDone([&] { story.push_back("late handler"); });
    EXPECT_THAT(Take(story), ElementsAre("first"));
    runtime.Frame();
    EXPECT_THAT(Take(story), ElementsAre("late handler"));
}

}  // namespace
}  // namespace engine
