#include "engine/ui/pointer.h"

#include <gmock/gmock.h>

#include "engine/core/text.h"
#include "engine/ui/control.h"
#include "engine/ui/look.h"
#include "engine/ui/press_taker.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

using look::Panel;
using testing::ElementsAre;

class PointerTest : public UiTest {
  protected:
    using Story = std::vector<std::string>;

    // Writes down "name.step" for these steps.
    void Listen(SceneObject& object, std::initializer_list<PointerStep> steps) {
        static constexpr std::string_view names[] = {"enter", "leave", "press", "hold", "release",
                                                     "click", "begin", "drag",  "end",  "wheel"};
        auto& listener = object.GetOrAdd<PointerListener>();
        for (const PointerStep step : steps) {
            listener.On(step).Add([this, &object, step](const PointerEvent& event) {
                story.push_back(Concat(object.Name(), '.', names[static_cast<size_t>(step)]));
                last = event;
            });
        }
    }
    Story Take() { return std::exchange(story, {}); }

    static constexpr auto drags = {PointerStep::BeginDrag, PointerStep::Drag, PointerStep::EndDrag};

    Story story;
    PointerEvent last;
};

TEST_F(PointerTest, ADoubleTapDoesNotPressWhatHasOpened) {
    auto& open = Put<Button>(root, "open", {100, 100, 100, 50}, "328");
    int opened = 0, paid = 0;
    Button* pay = nullptr;
    open.clicked.Add(Callback<void()>([&] {
        ++opened;
        pay = &Put<Button>(root, "pay", {90, 90, 150, 80}, "pay");
        pay->clicked.Add(Callback<void()>([&] { ++paid; }));
    }));
    Tap({150, 125});
    Tap({150, 125});
    EXPECT_EQ(opened, 1);
    EXPECT_EQ(paid, 0);
    WaitForNextTap();
    Tap({150, 125});
    EXPECT_EQ(paid, 1);
    pay->Object().SetActive(false);
    open.Object().SetActive(false);
    for (const bool is_second : {true, false}) {
        Hold({150, 125});
        EXPECT_EQ(Pointer::Current().IgnoresPress(), is_second) << "nor what lies behind all widgets";
        Hover({150, 125});
        WaitForNextTap();
    }
}

// Over a slow line the second tap comes before what it isn't meant for, or just behind it.
TEST_F(PointerTest, NorWhatComesLate) {
    int sold = 0;
    Put<Button>(root, "agree", {100, 100, 100, 50}, "agree");
    Tap({150, 125});
    for (int frame = 0; frame < 60; ++frame) Hover({150, 125});
    Put<Button>(root, "sell", {100, 100, 100, 50}, "sell").clicked.Add([&] { ++sold; });
    Tap({150, 125});
    EXPECT_EQ(sold, 0);
    Hover({400, 125});
    Tap({150, 125});
    EXPECT_EQ(sold, 1) << "who has been elsewhere comes back for it";
}

// As a battle's field does, where a touch opens the panel of a hero.
TEST_F(PointerTest, NorDoesItWhenWhatWasTouchedIsNoWidget) {
    int sold = 0;
    Tap({150, 125});
    Put<Button>(root, "sell", {100, 100, 100, 50}, "sell").clicked.Add([&] { ++sold; });
    Tap({150, 125});
    EXPECT_EQ(sold, 0);
    WaitForNextTap();
    Tap({150, 125});
    EXPECT_EQ(sold, 1);
}

TEST_F(PointerTest, HitsTheForemostThatBlocksTouches) {
    SceneObject& back = Put<Panel>(root, "back", {0, 0, 400, 400}).Object();
    SceneObject& front = Put<Panel>(root, "front", {100, 100, 100, 100}).Object();
    SceneObject& child = Put<Panel>(back, "child", {150, 150, 100, 100}).Object();
    SceneObject& above = SceneObject::Make("above");
    above.Add<Canvas>(1);
    SceneObject& veil = AddWidget<Panel>(above, "veil", AreaLayout::Fill()).Object();
    EXPECT_THAT(Pointer::HitsAt({160, 160}), ElementsAre(&veil, &front, &child, &back));
    veil.Get<Panel>()->SetBlocksTouches(false);
    EXPECT_THAT(Pointer::HitsAt({160, 160}), ElementsAre(&front, &child, &back));
    front.SetActive(false);
    EXPECT_THAT(Pointer::HitsAt({160, 160}), ElementsAre(&child, &back));
    Area::Of(back)->SetSize({100, 100});  // 150 to 250
    Area::Of(back)->SetClips(true);
    EXPECT_THAT(Pointer::HitsAt({290, 290}), ElementsAre()) << "outside of what clips it";

    Hover({200, 200});
    EXPECT_TRUE(Pointer::Current().OverInterface());
    Hover({600, 600});
    EXPECT_FALSE(Pointer::Current().OverInterface());
}

TEST_F(PointerTest, PassesEventsUpToTheNearestListener) {
    SceneObject& outer = Put<Panel>(root, "outer", {100, 100, 200, 200}).Object();
    SceneObject& inner = Put<Panel>(outer, "inner", {50, 50, 100, 100}).Object();
    SceneObject& label = Put<Panel>(inner, "label", {0, 0, 100, 100}).Object();
    Listen(outer, {PointerStep::Press, PointerStep::Click});
    Listen(inner, {PointerStep::Press, PointerStep::Release});
    Tap({200, 200});
    EXPECT_THAT(Take(), ElementsAre("inner.press", "inner.release", "outer.click"));
    EXPECT_EQ(last.hit, &label);

    // Released elsewhere: still told, but no click.
    Hold({200, 200});
    Hover({900, 600});
    EXPECT_THAT(Take(), ElementsAre("inner.press", "inner.release"));

    // A tap within one frame.
    display.Feed({.pointer = {200, 200}, .pressed = true, .released = true});
    runtime.Frame();
    EXPECT_THAT(Take(), ElementsAre("inner.press", "inner.release", "outer.click"));
}

TEST_F(PointerTest, DragsStayWithWhatWasPressed) {
    SceneObject& card = Put<Panel>(root, "card", {100, 100, 100, 100}).Object();
    SceneObject& layer = Put<Panel>(root, "layer", {600, 100, 100, 100}).Object();
    Listen(card, drags);
    Hold({150, 150});
    Hold({155, 150});
    EXPECT_THAT(Take(), ElementsAre());
    Hold({170, 150});
    EXPECT_THAT(Take(), ElementsAre("card.begin", "card.drag"));
    EXPECT_EQ(last.moved, (Vec2{15, 0}));
    EXPECT_EQ(last.pressed_at, (Vec2{150, 150}));

    card.SetParent(&layer, Keep::WorldPlacement);
    card.SetLocalScale({0.001f, 0.001f, 1});
    Hold({1000, 600});
    Hold({1000, 600});
    Hover({1000, 600});
    EXPECT_THAT(Take(), ElementsAre("card.drag", "card.end"));

    // Gone in the middle of it.
    card.SetLocalScale({1, 1, 1});
    canvas.LayOut();
    const Vec2 place = Area::Of(card)->ScreenRect().Center();
    Hold(place);
    card.DestroyNow();
    Hold({10, 10});
    Hover({10, 10});
    EXPECT_THAT(Take(), ElementsAre());
}

TEST_F(PointerTest, HandsDragsToAnotherObject) {
    SceneObject& list = Put<Panel>(root, "list", {100, 100, 400, 400}).Object();
    SceneObject& row = Put<Panel>(list, "row", {0, 0, 400, 100}).Object();
    Listen(list, drags);
    Listen(row, drags);
    const auto give = [&](const PointerEvent&) { Pointer::Current().PassDragTo(list); };
    row.Get<PointerListener>()->On(PointerStep::BeginDrag).Add(give);
    Hold({200, 150});
    Hold({200, 250});
    Hover({200, 250});
    EXPECT_THAT(Take(), ElementsAre("row.begin", "list.begin", "list.drag", "list.end"));
}

TEST_F(PointerTest, AListIsPulledByItsButtons) {
    SceneObject& list = Put<Panel>(root, "list", {100, 100, 400, 400}).Object();
    Button& button = Put<Button>(list, "button", {0, 0, 400, 100}, "row");
    Listen(list, drags);
    int clicks = 0;
    button.clicked.Add([&] { ++clicks; });
    Hold({200, 110});
    Hold({200, 150});
    Hover({200, 150});
    EXPECT_THAT(Take(), ElementsAre("list.begin", "list.drag", "list.end"));
    EXPECT_EQ(clicks, 0);
    Tap({200, 150});
    EXPECT_EQ(clicks, 1);
}

TEST_F(PointerTest, TellsOfHoldingAndLeaving) {
    SceneObject& button = Put<Panel>(root, "button", {100, 100, 100, 100}).Object();
    Listen(button, {PointerStep::Leave, PointerStep::Hold, PointerStep::Release});
    button.Get<PointerListener>()->On(PointerStep::Enter).Add([](const PointerEvent&) {});
    Hold({150, 150});
    for (int i = 0; i < 12; ++i) Hold({150, 150});
    EXPECT_NEAR(last.held, 0.2, 1e-3);
    Take();
    Hold({500, 500});
    Hover({500, 500});
    EXPECT_THAT(Take(), ElementsAre("button.leave", "button.hold", "button.hold", "button.release"));
}

struct LongPresses final : Component, PressTaker {
    bool is_taken = true;
    void BeginPress() override {}
    bool HasTakenPress() const override { return is_taken; }
};

TEST_F(PointerTest, APressThatWasTakenIsNoClick) {
    SceneObject& button = Put<Panel>(root, "button", {100, 100, 100, 100}).Object();
    Listen(button, {PointerStep::Release, PointerStep::Click});
    auto& presses = button.Add<LongPresses>();
    Tap({150, 150});
    EXPECT_THAT(Take(), ElementsAre("button.release"));
    presses.is_taken = false;
    Tap({150, 150});
    EXPECT_THAT(Take(), ElementsAre("button.release", "button.click"));
}

TEST_F(PointerTest, ADoubleTapPaysOnceAndWhoGoesOnMeansIt) {
    int paid = 0;
    auto& raise = Put<Button>(root, "raise", {100, 100, 100, 100}, "raise");
    raise.SetTakesTwoTapsAsOne(true);
    raise.clicked.Add([&] { ++paid; });
    for (const int seen : {1, 1, 2, 3}) {
        Tap({150, 150});
        EXPECT_EQ(paid, seen);
    }
    WaitForNextTap();
    Tap({150, 150});
    EXPECT_EQ(paid, 4);
    WaitForNextTap();
    Tap({150, 150});
    EXPECT_EQ(paid, 5) << "calm taps count, each of them";
}

TEST_F(PointerTest, ADoubleTapIsNotMeantForWhatComesNext) {
    int opened = 0, closed = 0;
    Button& below = Put<Button>(root, "below", {100, 100, 100, 100}, "open");
    Button& above = Put<Button>(root, "above", {100, 100, 100, 100}, "close");
    below.clicked.Add([&] { ++opened; });
    above.clicked.Add([&] { above.Object().SetActive(++closed < 2); });
    Tap({150, 150});
    Tap({150, 150});
    EXPECT_EQ(closed, 2) << "what is still there may be pressed as fast as one can";
    Tap({150, 150});
    EXPECT_EQ(opened, 0);
    WaitForNextTap();
    Tap({150, 150});
    EXPECT_EQ(opened, 1);

    closed = 1;
    above.Object().SetActive(true);
    Tap({150, 150});
    runtime.Frame(1);
    Tap({150, 150});
    EXPECT_EQ(opened, 1) << "it may take long until he sees what comes next";
}

}  // namespace
}  // namespace engine
