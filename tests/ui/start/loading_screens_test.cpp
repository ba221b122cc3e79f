#include "ui/start/loading_screens.h"

#include "app/states/state_events.h"
#include "engine/templates/view_template.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

struct LoadingScreensTest : ScreenTest {
    template <class Screen>
    Screen& Open() {
        SceneObject& place = SceneObject::Make("loading", root);
        place.Add<engine::Area>(engine::AreaLayout::Fill());
        return engine::MakeView<Screen>(place);
    }
};

TEST_F(LoadingScreensTest, TheBarGlidesToItsTarget) {
    LogoStateUI& screen = Open<LogoStateUI>();
    screen.SetSimpleData();
    const auto raise = [](float target, float seconds) {
        EVENT_DEFINE::UPDATE_LOADING_PROGRESS.Raise(target, seconds);
    };
    raise(0.2f, 0);
    EXPECT_FLOAT_EQ(screen.progress, 0.2f);
    raise(1, 1);
    const double start = runtime.Clock().total;
    while (runtime.Clock().total < start + 0.5) runtime.Frame();
    EXPECT_NEAR(screen.progress, 0.6f, 0.03f);
    while (runtime.Clock().total < start + 1.1) runtime.Frame();
    EXPECT_FLOAT_EQ(screen.progress, 1);
    screen.SetProgress(0.125f);
    EXPECT_EQ(screen.txt_progress->Value(), "12%");
}

TEST_F(LoadingScreensTest, TheCallbackWaitsForTheHeroButNotForOneThatNeverComes) {
    LogoStateUI& screen = Open<LogoStateUI>();
    int called = 0;
    screen.SetLoadData(0, [&] { ++called; });
    ASSERT_TRUE(Wait([&] { return called == 1; }));
    EXPECT_EQ(screen.preview_parent->ChildCount(), 1);
    screen.SetLoadData(10'000, [&] { ++called; });
    EXPECT_EQ(called, 2);
}

TEST_F(LoadingScreensTest, TheBarOfTheStartShowsTenths) {
    LogoProgressUI& screen = Open<LogoProgressUI>();
    screen.SetProgress(0.125f, " 3MB/s");
    EXPECT_EQ(screen.progress_text->Value(), "12.5% 3MB/s");
}

}  // namespace
}  // namespace game
