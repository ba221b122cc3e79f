#include "ui/tutorial/teach_mask.h"

#include <gmock/gmock.h>

#include "engine/ui/control.h"
#include "tests/engine/ui/ui_test.h"

namespace game {
namespace {

using engine::Button;
using engine::Rect;
using testing::ElementsAre;

struct TeachMaskTest : engine::UiTest {
    Button& Add(const std::string& name, const Rect& area) {
        Button& button = Put<Button>(root, name, area);
        button.clicked.Add(engine::Callback<void()>([this, name] { pressed.push_back(name); }));
        return button;
    }
    // What a touch there presses.
    std::string Pressed(engine::Vec2 place) {
        pressed.clear();
        Tap(place);
        WaitForNextTap();
        return pressed.empty() ? "" : pressed[0];
    }

    std::vector<std::string> pressed;
    Button& start = Add("start", {100, 100, 200, 80});
    Button& beside = Add("beside", {300, 100, 200, 80});
    TeachMask& mask = AddWidget<TeachMask>(root, "mask", engine::AreaLayout::Fill());
};

TEST_F(TeachMaskTest, OnlyWhatItShowsCanBeTouched) {
    EXPECT_EQ(Pressed({200, 140}), "");
    mask.Hole(ScreenTarget("start"));
    EXPECT_EQ(Pressed({200, 140}), "start");
    EXPECT_EQ(Pressed({304, 140}), "") << "the border is wider than the button";
    engine::Area::Of(start.Object())->SetPosition({800, 500});
    EXPECT_EQ(Pressed({200, 140}), "");
    EXPECT_EQ(Pressed({800, 500}), "start") << "the hole goes with it";
    start.Object().SetActive(false);
    runtime.Frame();
    EXPECT_FALSE(mask.ShowsTarget());
    EXPECT_EQ(Pressed({800, 500}), "");
    start.Object().SetActive(true);

    mask.CatchAll(true);
    EXPECT_EQ(Pressed({800, 500}), "");
    mask.Clear();
    mask.Hole(ScreenTarget("beside"), {.lets_touches = false});
    EXPECT_EQ(Pressed({400, 140}), "");
}

TEST_F(TeachMaskTest, IsDarkButForItsHoles) {
    const auto brightness = [&](int x, int y) {
        const engine::Image shot = Shot();
        return int{shot.At(x, y).g};
    };
    AddWidget<Button>(root, "white", engine::AreaLayout::Fill()).Object().MoveToBack();
    const int bright = brightness(700, 600);
    mask.SetDarkness(0);
    const int plain = brightness(700, 600);
    EXPECT_GT(plain, bright);
    mask.SetDarkness(0.8f);
    mask.Hole(ScreenTarget("white"), {.size = {100, 100}, .offset = {60, 240}});
    EXPECT_EQ(brightness(700, 600), plain);
    EXPECT_LT(brightness(900, 600), plain);
}

}  // namespace
}  // namespace game
