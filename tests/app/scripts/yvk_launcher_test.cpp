#include "app/scripts/yvk_launcher.h"

#include <gmock/gmock.h>

#include "engine/core/log.h"
#include "engine/scene/runtime.h"

namespace game {
namespace {

using testing::ElementsAre;

struct YVKLauncherTest : testing::Test {
    engine::Callback<void()> Note(std::string text) {
        return [this, text] { done += text; };
    }
    std::string Frame(double seconds = 0.02) {
        done.clear();
        runtime.Frame(seconds);
        return done;
    }
    // Notes each frame in which it goes on.
    engine::Routine Count(char name) {
        for (;;) {
            done += name;
            co_await engine::NextFrame();
        }
    }

    std::string done;
    engine::Runtime runtime;
    YVKLauncher& launcher = YVKLauncher::Instance();
};

TEST_F(YVKLauncherTest, TasksHaveTheirTurns) {
    launcher.OnUpdate = Note("u");
    launcher.OnLateUpdate = Note("l");
    launcher.ExecAction(Note("a"), Note("'"));
    launcher.ExecAction(Note("b"));
    launcher.ExecActionImmediately([&] {
        done += "1";
        launcher.ExecActionImmediately(Note("3"));
    });
    launcher.ExecActionImmediately(Note("2"));
    EXPECT_EQ(Frame(), "u123a'l");
    EXPECT_EQ(Frame(), "ubl");
    launcher.OnUpdate = launcher.OnLateUpdate = {};
    EXPECT_EQ(Frame(), "");
}

TEST_F(YVKLauncherTest, WhatFailsOrGoesOnForEverKeepsNobodyWaiting) {
    const engine::LogCapture log;
    const auto fail = [] { engine::Throw(engine::ErrorKind::Argument, "no"); };
    launcher.OnUpdate = fail;
    launcher.ExecActionImmediately(fail);
    std::function<void()> again = [&] { launcher.ExecActionImmediately([&] { again(); }); };
    again();
    launcher.ExecAction(Note("a"));
    EXPECT_EQ(Frame(), "a");
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 2);
    YVKLauncher::Clear();
}

TEST_F(YVKLauncherTest, RoutinesStopByTheirNumbers) {
    const int32_t a = launcher.StartRoutine(Count('a'));
    const int32_t b = launcher.StartRoutine(Count('b'));
    EXPECT_EQ(b, a + 1);
    launcher.StopRoutine(launcher.StartRoutine(Count('x')));  // before it has begun
    EXPECT_EQ(Frame(), "ab");
    EXPECT_EQ(Frame(), "ab");
    launcher.StopRoutine(a);
    EXPECT_EQ(Frame(), "b");
    launcher.StopAllRoutine();
    launcher.StartRoutine(Count('c'));
    EXPECT_EQ(Frame(), "c") << "what comes in the same frame begins";
    EXPECT_EQ(Frame(), "c");
}

TEST_F(YVKLauncherTest, WhatARoutineStartsBeginsInTheSameFrame) {
    launcher.StartRoutine([](YVKLauncherTest& test) -> engine::Routine {
        test.launcher.StartRoutine(test.Count('b'));
        test.done += 'a';
        co_return;
    }(*this));
    EXPECT_EQ(Frame(), "ab");
    launcher.StopAllRoutine();
    EXPECT_EQ(Frame(), "");
}

TEST_F(YVKLauncherTest, WaitsInRealTime) {
    launcher.WaitingForExec(0.05f, Note("w"));
    launcher.WaitingForExec(0.05f, {});
    EXPECT_EQ(Frame(0.02), "");
    EXPECT_EQ(Frame(0.02), "");
    std::string all;
    for (int frame = 0; frame < 5; ++frame) all += Frame(0.02);
    EXPECT_EQ(all, "w");
}

}  // namespace
}  // namespace game
