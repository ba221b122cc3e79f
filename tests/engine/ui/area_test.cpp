#include "engine/ui/area.h"

#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

using look::Panel;

class AreaTest : public UiTest {};

TEST_F(AreaTest, WorldPositionsArePixels) {
    Area& corner = AddWidget<Panel>(root, "a", AreaLayout::At(10, 20, 100, 50)).Object().GetOrAdd<Area>();
    Area& filling = *Area::Of(AddWidget<Panel>(root, "b", AreaLayout::Fill(10, 20, 30, 40)).Object());
    Area& inner = *Area::Of(
        AddWidget<Panel>(filling.Object(), "c",
                         {.anchor_min = {1, 0}, .anchor_max = {1, 0}, .pivot = {1, 0}, .size = {8, 4}})
            .Object());
    EXPECT_EQ(corner.ScreenRect(), (Rect{10, 650, 100, 50}));
    EXPECT_EQ(filling.ScreenRect(), (Rect{10, 40, 1240, 660}));
    EXPECT_EQ(inner.Object().Position(), (Vec3{1250, 40, 0}));

    // A parent that grows takes along what is anchored to it.
    filling.SetSize({100, 100});
    canvas.LayOut();
    EXPECT_EQ(inner.ScreenRect(), (Rect{filling.ScreenRect().Max().x - 8, filling.ScreenRect().y, 8, 4}));
}

TEST_F(AreaTest, FollowsAnObjectThatIsMovedDirectly) {
    SceneObject& left = Put<Panel>(root, "left", {100, 100, 200, 200}).Object();
    SceneObject& right = Put<Panel>(root, "right", {600, 100, 400, 400}).Object();
    SceneObject& card = AddWidget<Panel>(left, "card", AreaLayout::At(0, 0, 20, 20)).Object();
    Area& area = *Area::Of(card);

    card.SetPosition({150, 150, 0});
    EXPECT_EQ(area.Position(), (Vec2{50, -150}));
    runtime.Frame();
    EXPECT_EQ(card.Position(), (Vec3{150, 150, 0}));

    card.SetParent(&right, Keep::WorldPlacement);
    runtime.Frame();
    EXPECT_EQ(card.Position(), (Vec3{150, 150, 0}));

    card.SetParent(&left, Keep::WorldPlacement);
    area.SetPosition({10, -10});
    card.SetParent(&right, Keep::LocalPlacement);
    runtime.Frame();
    EXPECT_EQ(area.ScreenRect(), (Rect{600, 480, 20, 20}));
}

TEST_F(AreaTest, GroupsPutVisibleChildrenInOrder) {
    Stack& stack = Put<Stack>(root, "stack", {100, 100, 300, 500});
    stack.padding = {4, 6, 4, 6};
    stack.stretch = true;
    SceneObject& object = stack.Object();
    Area& first = *Area::Of(Put<Panel>(object, "1", {0, 0, 10, 40}).Object());
    SceneObject& hidden = Put<Panel>(object, "2", {0, 0, 10, 40}).Object();
    Text& text = Put<Text>(object, "3", {0, 0, 10, 10}, "one two three four five six seven eight nine ten",
                           Text::Style{.lines = Text::any_number});
    Area& last = *Area::Of(text.Object());
    last.SetFit(Area::Fit::Height);
    hidden.SetActive(false);
    runtime.Frame();
    EXPECT_EQ(first.ScreenRect(), (Rect{104, 554, 292, 40}));
    EXPECT_EQ(last.ScreenRect(), (Rect{104, 554 - 8 - 48, 292, 48})) << "two lines of 24";

    // As high as the contents, at once.
    Area& whole = *Area::Of(object);
    whole.SetFit(Area::Fit::Height);
    text.SetValue("one line");
    canvas.LayOut();
    EXPECT_EQ(whole.Size(), (Vec2{300, 6 + 40 + 8 + 24 + 6}));

    // Switched off, rows can be moved by hand.
    stack.SetEnabled(false);
    first.SetPosition({50, -50});
    runtime.Frame();
    EXPECT_EQ(first.Position(), (Vec2{50, -50}));
}

TEST_F(AreaTest, GridsFillRows) {
    Grid& grid = Put<Grid>(root, "grid", {0, 0, 100, 300}, Vec2{40, 30});
    for (int i = 0; i < 3; ++i) Put<Panel>(grid.Object(), "cell", {0, 0, 1, 1});
    Area::Of(grid.Object())->SetFit(Area::Fit::Height);
    runtime.Frame();
    const Rect whole = Area::Of(grid.Object())->ScreenRect();
    EXPECT_EQ(whole.Size(), (Vec2{100, 68}));
    EXPECT_EQ(Area::Of(grid.Object().Child(1))->ScreenRect(), (Rect{48, whole.Max().y - 30, 40, 30}));
    EXPECT_EQ(Area::Of(grid.Object().Child(2))->ScreenRect(), (Rect{0, whole.y, 40, 30}));
}

}  // namespace
}  // namespace engine
