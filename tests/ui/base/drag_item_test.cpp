#include "ui/base/drag_item.h"

#include <functional>
#include <gmock/gmock.h>
#include <string>

#include "engine/templates/view.h"
#include "engine/ui/list_view.h"
#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"

namespace game {
namespace {

using engine::Button;
using engine::SceneObject;
using engine::Vec2;
using engine::look::Panel;
using testing::ElementsAre;
using testing::IsEmpty;

// A screen with a panel, on which there are two cards and a bin.
class DragItemTest : public engine::UiTest {
  protected:
    DragItemTest() {
        screen.Add<engine::View>();
        drag->OnTap = [this] { told.emplace_back("tap"); };
        drag->OnOver = [this](Vec2 point) { over = point; };
        drag->OnDrop = [this](Vec2 point) {
            EXPECT_TRUE(DragItem::IsDragging());
            EXPECT_EQ(point, over);
            told.push_back("drop on " + engine::Pointer::HitsAt(point).front()->Name());
        };
        drag->OnEnd = [this] {
            EXPECT_FALSE(DragItem::IsDragging());
            told.emplace_back("end");
        };
        runtime.Frame();
    }

    template <class T, class... Args>
    T& Lay(SceneObject& parent, const char* name, const engine::Rect& area, Args&&... args) {
        return Put<T>(parent, name, area, std::forward<Args>(args)...);
    }
    // Pulls the card away, and keeps it.
    void Pull() {
        Hold({150, 50});
        Hold({300, 300});
        ASSERT_TRUE(DragItem::IsDragging());
        ASSERT_EQ(engine::Area::Of(card->Object())->ScreenRect().Center(), (Vec2{300, 300}));
    }

    SceneObject& screen = Lay<Panel>(root, "screen", {0, 0, 1280, 720}).Object();
    SceneObject& panel = Lay<Panel>(screen, "panel", {0, 0, 400, 100}).Object();
    engine::Widget<Button> bin = Lay<Button>(screen, "bin", {250, 250, 100, 100});
    engine::Widget<Button> card = Lay<Button>(panel, "card", {100, 0, 100, 100});
    engine::Widget<Button> other = Lay<Button>(panel, "other", {200, 0, 100, 100});
    engine::Widget<DragItem> drag = DragItem::On(card);
    using Told = std::vector<std::string>;
    Vec2 over;
    Told told;
};

TEST_F(DragItemTest, ATapIsNeverADrag) {
    Hold({150, 50});
    Hold({155, 55});
    Hover({155, 55});
    EXPECT_THAT(told, ElementsAre("tap"));
    told.clear();
    Hold({150, 50});
    Hold({150, 80});
    Hover({150, 50});
    EXPECT_THAT(told, ElementsAre("drop on place", "end")) << "back to where it came from";
    told.clear();
    Pull();
    drag->Cancel();
    Hold({150, 50});
    Hover({150, 50});
    EXPECT_THAT(told, ElementsAre("end"));
    Tap({150, 50});
    EXPECT_THAT(told, ElementsAre("end", "tap")) << "the next one counts again";
}

TEST_F(DragItemTest, AShortPullIsATap) {
    drag->drop_distance = 20;
    const auto pull = [&](float way, float back) {
        told.clear();
        Hold({150, 50});
        Hold({150 + way, 50});
        Hover({150 + back, 50});
        return told;
    };
    EXPECT_THAT(pull(19, 19), ElementsAre("end", "tap"));
    EXPECT_THAT(pull(20, 20), ElementsAre("drop on place", "end"));
    EXPECT_THAT(pull(100, 5), ElementsAre("drop on place", "end")) << "it was away";
}

TEST_F(DragItemTest, WhatMayNotBeLiftedIsTappedByEachPull) {
    bool may_lift = false;
    drag->MayLift = [&] { return may_lift; };
    const auto pull = [&](Vec2 to) {
        told.clear();
        Hold({150, 50});
        Hold(to);
        EXPECT_EQ(DragItem::IsDragging(), may_lift);
        Hover(to);
        return told;
    };
    EXPECT_THAT(pull({165, 50}), ElementsAre("tap"));
    EXPECT_THAT(pull({300, 300}), ElementsAre("tap"));
    told.clear();
    Hold({150, 50});
    Hold({165, 50});
    drag->Cancel();  // another thing has taken its place
    Hover({165, 50});
    EXPECT_THAT(told, ElementsAre());
    may_lift = true;
    EXPECT_THAT(pull({300, 300}), ElementsAre("drop on bin", "end"));
}

TEST_F(DragItemTest, EveryWayOutCleansUp) {
    const struct {
        const char* name;
        std::function<void()> leave;
        bool drops = false;
        bool survives = true;
    } ways[] = {
        {"let go",
         [&] {
             Hover({300, 300});
         },
         true},
        {"cancelled", [&] { drag->Cancel(); }},
        {"the card hidden", [&] { card.SetActive(false); }},
        {"the screen hidden", [&] { screen.SetActive(false); }},
        {"another drag", [&] { engine::Pointer::Current().PassDragTo(other->Object()); }},
        {"the panel destroyed", [&] { panel.DestroyNow(); }, false, false},
    };
    other->Object()
        .Add<engine::PointerListener>()
        .On(engine::PointerStep::Drag)
        .Add([](const engine::PointerEvent&) {});
    for (const auto& way : ways) {
        SCOPED_TRACE(way.name);
        told.clear();
        Pull();
        way.leave();
        if (!way.drops) Hold({300, 300});
        EXPECT_EQ(told, way.drops ? Told({"drop on bin", "end"}) : Told({"end"}));
        EXPECT_EQ(static_cast<bool>(card), way.survives);
        card.SetActive(true);
        screen.SetActive(true);
        Hover({600, 600});
        EXPECT_FALSE(DragItem::IsDragging());
        EXPECT_FALSE(screen.Find("dragged"));
        if (!way.survives) continue;
        EXPECT_EQ(panel.ChildCount(), 2);
        EXPECT_EQ(&panel.Child(0), &card->Object());
        EXPECT_EQ(engine::Area::Of(card->Object())->ScreenRect().Center(), (Vec2{150, 50}));
        EXPECT_TRUE(card->BlocksTouches());
    }
}

TEST_F(DragItemTest, EndsWithTheCard) {
    Pull();
    card->Object().DestroyNow();
    EXPECT_THAT(told, ElementsAre("end"));
    runtime.Frame();
    EXPECT_FALSE(screen.Find("dragged"));
    EXPECT_EQ(panel.ChildCount(), 1);
}

TEST_F(DragItemTest, GoesOnWhenOnlyItsPanelIsHidden) {
    Pull();
    panel.SetActive(false);
    Hold({310, 310});
    Hover({310, 310});
    EXPECT_THAT(told, ElementsAre("drop on bin", "end"));
}

TEST_F(DragItemTest, WhatIsDroppedMayHideOrCancelItself) {
    drag->OnDrop = [this](Vec2) { card.SetActive(false); };
    Pull();
    Hover({300, 300});
    EXPECT_THAT(told, ElementsAre("end"));
    card.SetActive(true);
    told.clear();
    drag->OnOver = [this](Vec2) { drag->Cancel(); };
    Hold({150, 50});
    Hold({300, 300});
    Hover({300, 300});
    EXPECT_THAT(told, ElementsAre("end"));
}

TEST_F(DragItemTest, APullAlongItsListMovesTheList) {
    auto& list =
        Lay<engine::ListView>(screen, "list", {0, 400, 300, 100}, engine::ListView::Axes::Horizontal);
    list.AddTemplate("card", 100).Add<Button>();
    float angle = 45;
    list.draw = [&](SceneObject& row, int) {
        const auto item = DragItem::On(engine::Ref(row));
        item->list_angle = angle;
        item->OnEnd = [this] { told.emplace_back("end"); };
    };
    list.SetCount(10);
    runtime.Frame();
    Hold({50, 450});
    Hold({200, 460});
    EXPECT_TRUE(DragItem::IsDragging()) << "the list is at its start, and can't follow";
    Hover({200, 460});
    EXPECT_THAT(std::exchange(told, {}), ElementsAre("end"));
    Hold({250, 450});
    Hold({100, 460});
    EXPECT_TRUE(list.Dragged());
    EXPECT_FALSE(DragItem::IsDragging());
    Hover({100, 460});
    EXPECT_THAT(told, IsEmpty());
    const auto pulls_card = [&](Vec2 to) {
        told.clear();
        Hold({150, 450});
        Hold(to);
        const bool is_dragging = DragItem::IsDragging();
        Hover(to);
        EXPECT_EQ(told, is_dragging ? Told{"end"} : Told{});
        return is_dragging;
    };
    EXPECT_TRUE(pulls_card({160, 600}));
    EXPECT_FALSE(pulls_card({200, 490}));
    angle = 20;
    list.SetCount(10);
    runtime.Frame();
    EXPECT_TRUE(pulls_card({200, 490}));
    EXPECT_FALSE(pulls_card({200, 465}));
}

TEST_F(DragItemTest, WhoPullsAColumnOnAtEitherEndLiftsNothing) {
    auto& list = Lay<engine::ListView>(screen, "list", {0, 400, 100, 200}, engine::ListView::Axes::Vertical);
    list.AddTemplate("card", 100).Add<Button>();
    list.draw = [](SceneObject& row, int) { DragItem::On(engine::Ref(row)); };
    list.SetCount(10);
    runtime.Frame();
    const auto lifts = [&](Vec2 to) {
        Hold({50, 550});
        Hold(to);
        const bool is_dragging = DragItem::IsDragging();
        Hover(to);
        return is_dragging;
    };
    EXPECT_FALSE(lifts({55, 400}));
    EXPECT_FALSE(lifts({55, 700}));
    list.SetNormalized({0, 0});
    EXPECT_FALSE(lifts({55, 700}));
    EXPECT_FALSE(lifts({55, 400}));
    EXPECT_TRUE(lifts({200, 555}));
}

}  // namespace
}  // namespace game
