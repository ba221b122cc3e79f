#include "engine/ui/scroll_view.h"

#include "engine/ui/control.h"
#include "engine/ui/layout_group.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

class ScrollViewTest : public UiTest {
  protected:
    void AddRow() { Put<Button>(content.Object(), "row", {0, 0, 200, 92}, "row"); }
    float Top() { return Area::Of(content.Object())->ScreenRect().Max().y; }

    ScrollView& view = Put<ScrollView>(root, "view", {100, 100, 200, 300});
    Stack& content = Put<Stack>(view.Object(), "content", {0, 0, 200, 10});
};

TEST_F(ScrollViewTest, MovesItsContentWithinBounds) {
    Area::Of(content.Object())->SetFit(Area::Fit::Height);
    for (int i = 0; i < 10; ++i) AddRow();  // 992 points
    // At once, without a frame between.
    view.SetNormalized({0, 0});
    EXPECT_EQ(view.Offset(), (Vec2{0, 692}));
    EXPECT_EQ(view.Normalized(), (Vec2{0, 0}));
    view.SetNormalized({0, 1});
    runtime.Frame();
    EXPECT_EQ(Top(), 400);

    Hold({200, 200});
    Hold({200, 260});
    EXPECT_EQ(Top(), 460);
    Hold({200, 100});
    EXPECT_EQ(Top(), 400) << "not beyond its end";
    Hold({200, 200});
    Hover({200, 200});
    runtime.Frame();
    EXPECT_GT(Top(), 500) << "a flick goes on";
    for (int i = 0; i < 200; ++i) runtime.Frame();
    const float rest = Top();
    runtime.Frame();
    EXPECT_EQ(Top(), rest);

    view.SetNormalized({0, 1});
    display.Feed({.pointer = {200, 200}, .wheel = {0, -1}});
    runtime.Frame();
    EXPECT_EQ(view.Offset(), (Vec2{0, 60}));

    // Fewer rows than before: the view comes back.
    view.SetNormalized({0, 0});
    for (int i = 9; i > 0; --i) content.Object().Child(i).DestroyNow();
    runtime.Frame();
    EXPECT_EQ(Top(), 400);
    EXPECT_EQ(view.Normalized(), (Vec2{0, 1}));
}

TEST_F(ScrollViewTest, ATouchStopsItAndPressesNothing) {
    Area::Of(content.Object())->SetFit(Area::Fit::Height);
    int pressed = 0;
    for (int i = 0; i < 60; ++i) {
        auto& row = Put<Button>(content.Object(), "row", {0, 0, 200, 92}, "row");
        row.clicked.Add(Callback<void()>([&pressed] { ++pressed; }));
    }
    runtime.Frame();
    for (int y = 110; y < 330; y += 30) Hold({200, static_cast<float>(y)});
    Hover({200, 330});
    for (int i = 0; i < 20; ++i) runtime.Frame();
    const float touched = Top();
    for (int i = 0; i < 6; ++i) Hold({200, 250});
    Hover({200, 250});
    runtime.Frame();
    EXPECT_NEAR(Top(), touched, 10);
    EXPECT_EQ(pressed, 0);
    WaitForNextTap();
    Tap({200, 250});
    EXPECT_EQ(pressed, 1);
}

// Cards that can be pulled out of the list hear of drags before it does.
TEST_F(ScrollViewTest, ATouchOnWhatTakesDragsItselfStopsItToo) {
    Area::Of(content.Object())->SetFit(Area::Fit::Height);
    for (int i = 0; i < 60; ++i) AddRow();
    runtime.Frame();
    for (int y = 110; y < 330; y += 30) Hold({200, static_cast<float>(y)});
    Hover({200, 330});
    for (SceneObject* row : content.Object().Children())
        row->Add<PointerListener>().On(PointerStep::Drag).Add([](const PointerEvent&) {});
    Hold({200, 250});
    const float touched = Top();
    for (int i = 0; i < 6; ++i) Hold({200, 250});
    EXPECT_EQ(Top(), touched);
}

TEST_F(ScrollViewTest, OneWithinAnotherTakesDragsAlongItsOwnAxis) {
    Area::Of(content.Object())->SetFit(Area::Fit::Height);
    ScrollView& strip =
        Put<ScrollView>(content.Object(), "strip", {0, 0, 200, 92}, ScrollView::Axes::Horizontal);
    Put<Button>(strip.Object(), "wide", {0, 0, 600, 92}, "wide");
    for (int i = 0; i < 5; ++i) AddRow();
    const auto pull = [&](Vec2 way) {
        strip.SetNormalized({0, 1});
        view.SetNormalized({0, 1});
        Hold({200, 350});
        Hold(Vec2{200, 350} + way);
        Hover(Vec2{200, 350} + way);
        return std::pair(strip.Offset().x > 0, view.Offset().y > 0);
    };
    EXPECT_EQ(pull({-40, 10}), std::pair(true, false));
    EXPECT_EQ(pull({-10, 40}), std::pair(false, true));
}

TEST_F(ScrollViewTest, RowsOutsideAreNotTouched) {
    Area::Of(content.Object())->SetFit(Area::Fit::Height);
    for (int i = 0; i < 4; ++i) AddRow();
    int clicks = 0;
    content.Object().Child(3).Get<Button>()->clicked.Add([&] { ++clicks; });
    Tap({200, 50});
    EXPECT_EQ(clicks, 0);
    view.SetNormalized({0, 0});
    Tap({200, 150});
    EXPECT_EQ(clicks, 1);
}

}  // namespace
}  // namespace engine
