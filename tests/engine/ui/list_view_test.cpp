#include "engine/ui/list_view.h"

#include <gmock/gmock.h>
#include <set>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

// A window of 300 x 400 points with its lower left corner at 100, 100.
class ListViewTest : public UiTest {
  protected:
    ListView& MakeList(ScrollView::Axes axes = ScrollView::Axes::Vertical) {
        ListView& list = Put<ListView>(root, "list", {100, 100, 300, 400}, axes);
        list.spacing = 0;
        list.draw = [this](SceneObject& row, int index) {
            ++draws;
            row.GetOrAdd<Text>().SetValue(Concat("item ", index));
        };
        return list;
    }

    // Items from top to bottom (or left to right) as the player sees them, with the place where each begins.
    using Seen = std::vector<std::pair<std::string, float>>;
    static Seen See(const ListView& list) {
        const Rect window = Area::Of(list.Object())->ScreenRect();
        Seen seen;
        for (int i = 0; i < list.Count(); ++i) {
            SceneObject* row = list.RowOf(i);
            if (!row || !row->Visible()) continue;
            const Rect place = Area::Of(*row)->ScreenRect();
            seen.emplace_back(row->Get<Text>()->Value(),
                              list.Vertical() ? window.Max().y - place.Max().y : place.x - window.x);
        }
        return seen;
    }
    static int RowObjects(const ListView& list) { return list.Object().Child(0).ChildCount(); }

    void Pull(Vec2 from, Vec2 way, int frames = 4) {
        Hold(from);
        for (int i = 1; i <= frames; ++i) {
            Hold(from + way * (static_cast<float>(i) / static_cast<float>(frames)));
        }
        Hover(from + way);
    }
    void Wait(int frames) {
        for (int i = 0; i < frames; ++i) runtime.Frame();
    }

    int draws = 0;
};

TEST_F(ListViewTest, ShowsManyItemsThroughAFewRows) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100);
    list.SetCount(1000);
    EXPECT_EQ(See(list), (Seen{{"item 0", 0}, {"item 1", 100}, {"item 2", 200}, {"item 3", 300}}));
    EXPECT_EQ(draws, 4);

    std::set<std::string> met;
    for (int pulls = 0; pulls < 30; ++pulls) {
        Pull({200, 150}, {0, 330});
        const Seen seen = See(list);
        for (size_t i = 0; i < seen.size(); ++i) {
            met.insert(seen[i].first);
            EXPECT_EQ(seen[i].first, Concat("item ", std::lround((seen[i].second + list.Offset().y) / 100)));
        }
        EXPECT_LE(seen.front().second, 0.01f);
        EXPECT_GE(seen.back().second, 299.99f);
    }
    EXPECT_GT(met.size(), 90u);
    EXPECT_LE(RowObjects(list), 6);

    list.SetNormalized({0, 0});
    EXPECT_EQ(See(list).back(), std::pair(std::string("item 999"), 300.0f));
    EXPECT_EQ(list.Normalized().y, 0);
    list.SetCount(0);
    EXPECT_EQ(See(list), Seen());
    EXPECT_EQ(list.Normalized().y, 1);
}

TEST_F(ListViewTest, RowsKeepNothingOfWhatTheirEarlierItemHadGoingOn) {
    struct Entry : Component {
        void OnHide() override { ++ends; }
        int ends = 0;
    };
    ListView& list = MakeList();
    list.AddTemplate("row", 100).Add<Entry>();
    list.SetCount(100);
    const Ref<SceneObject> first = *list.RowOf(0);
    list.SetCount(100);
    EXPECT_EQ(first->Get<Entry>()->ends, 0) << "a refill must not end a press";
    list.ScrollTo(50);
    EXPECT_EQ(first->Get<Entry>()->ends, 1);
    EXPECT_TRUE(first->Visible());
}

TEST_F(ListViewTest, GridsFillTheirWidth) {
    ListView& list = MakeList();
    list.columns = 0;
    list.spacing = 10;
    list.AddTemplate("cell", AreaLayout::At(0, 0, 80, 90));
    list.SetCount(50);
    const auto corner = [&](int index) {
        const Rect place = Area::Of(*list.RowOf(index))->ScreenRect();
        return Vec2{place.x - 100, 500 - place.Max().y};
    };
    EXPECT_EQ(corner(0), (Vec2{0, 0}));
    EXPECT_EQ(corner(2), (Vec2{220, 0}));
    EXPECT_EQ(corner(3), (Vec2{0, 100}));
    list.ScrollTo(49);
    EXPECT_EQ(corner(49), (Vec2{110, 310})) << "17 lines, the last one at the end";

    // Another window: as many as there is room for now, and the same item first.
    list.ScrollTo(12);
    Area::Of(list.Object())->SetSize({500, 400});
    runtime.Frame();
    EXPECT_EQ(corner(10).y, corner(14).y);
    EXPECT_FLOAT_EQ(Area::Of(*list.RowOf(12))->ScreenRect().Max().y,
                    Area::Of(list.Object())->ScreenRect().Max().y);
}

TEST_F(ListViewTest, ItemsComeAndGoWithOneEdgeInItsPlace) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100);
    list.SetCount(20);
    list.SetOffset({0, 250});
    const Seen before = See(list);
    const SceneObject* third = list.RowOf(3);
    draws = 0;

    list.Insert(0, 2, Edge::End);
    EXPECT_EQ(See(list), before);
    EXPECT_EQ(list.RowOf(5), third);
    EXPECT_EQ(draws, 0);
    list.Remove(0, 2, Edge::End);
    EXPECT_EQ(See(list), before);

    list.Insert(0, 2);
    EXPECT_EQ(list.Offset().y, 250);
    EXPECT_EQ(See(list)[1].second, before[1].second);
    EXPECT_EQ(draws, 2) << "only those that are new in the window";
    list.Remove(3, 4);
    EXPECT_EQ(list.Count(), 18);
    EXPECT_EQ(See(list).size(), 5u);

    // At the end: another line comes in sight, or doesn't.
    list.SetNormalized({0, 0});
    list.Insert(18, 1, Edge::End);
    EXPECT_EQ(list.Normalized().y, 0);
    list.Insert(19, 1, Edge::Start);
    EXPECT_GT(list.Normalized().y, 0);
    EXPECT_THROW(list.Insert(99, 1), Error);
    EXPECT_THROW(list.Remove(19, 2), Error);
}

TEST_F(ListViewTest, RowsTakeTheRoomTheyNeed) {
    ListView& list = MakeList();
    std::vector<int> lines(200);
    for (size_t i = 0; i < lines.size(); ++i) lines[i] = 1 + static_cast<int>(i * 7 % 4);
    SceneObject& row = list.AddTemplate("line", 30);
    row.Add<Text>("", Text::Style{.lines = Text::any_number});
    Area::Of(row)->SetFit(Area::Fit::Height);
    list.draw = [&](SceneObject& shown, int index) {
        std::string text = Concat(index);
        for (int i = 1; i < lines[static_cast<size_t>(index)]; ++i) text += "\nmore";
        shown.Get<Text>()->SetValue(text);
    };
    const auto expect_no_gaps = [&] {
        float end = -1000;
        for (int i = 0; i < list.Count(); ++i) {
            if (!list.RowOf(i)) continue;
            const Rect place = Area::Of(*list.RowOf(i))->ScreenRect();
            if (end != -1000) {
                EXPECT_NEAR(place.Max().y, end, 0.1f) << i;
            }
            end = place.y;
        }
    };
    list.SetCount(200);
    expect_no_gaps();
    EXPECT_GT(Area::Of(*list.RowOf(1))->Size().y, 2 * Area::Of(*list.RowOf(0))->Size().y);

    // Up from the end, past rows that nobody has measured yet: what is seen moves as far as the wheel says.
    list.SetNormalized({0, 0});
    for (int i = 0; i < 40; ++i) {
        int known = 199;  // in the middle of the window
        while (!list.RowOf(known) || Area::Of(*list.RowOf(known))->ScreenRect().Max().y < 300) --known;
        const float before = Area::Of(*list.RowOf(known))->ScreenRect().y;
        display.Feed({.pointer = {200, 300}, .wheel = {0, 1}});
        runtime.Frame();
        ASSERT_NEAR(Area::Of(*list.RowOf(known))->ScreenRect().y, before - 60, 0.1f);
        expect_no_gaps();
    }

    // A long one that comes in at the top is seen whole.
    list.SetNormalized({0, 1});
    lines[0] = 4;
    list.Insert(0, 1);
    EXPECT_EQ(list.Offset().y, 0);
    expect_no_gaps();
    list.Remove(0, 1);

    // One whose text grows later in the frame; a list at its end stays there.
    list.SetNormalized({0, 0});
    list.RowOf(198)->Get<Text>()->SetValue("a\nb\nc\nd\ne\nf");
    runtime.Frame();
    expect_no_gaps();
    EXPECT_EQ(list.Normalized().y, 0);
    EXPECT_NEAR(Area::Of(*list.RowOf(199))->ScreenRect().y, 100, 0.1f);

    // The first lines of a chat that do not fit any more.
    list.SetCount(0);
    for (int i = 0; i < 30; ++i) list.Insert(i, 1, Edge::End);
    EXPECT_EQ(list.Normalized().y, 0);
    EXPECT_FALSE(list.Fits());
    EXPECT_NEAR(Area::Of(*list.RowOf(29))->ScreenRect().y, 100, 0.1f);
}

TEST_F(ListViewTest, EachKindOfItemHasRowsOfItsOwn) {
    ListView& list = MakeList();
    list.AddTemplate("small", 50);
    list.AddTemplate("large", 150);
    list.kind = [](int index) { return index % 10 == 9 ? 1 : 0; };
    list.SetCount(100);
    for (const int first : {0, 30, 7, 95, 50}) {
        list.ScrollTo(first);
        for (int i = 0; i < 100; ++i) {
            if (!list.RowOf(i)) continue;
            EXPECT_EQ(list.RowOf(i)->Name(), i % 10 == 9 ? "large(Clone)" : "small(Clone)");
            EXPECT_EQ(Area::Of(*list.RowOf(i))->Size().y, i % 10 == 9 ? 150 : 50);
        }
    }
    EXPECT_EQ(See(list)[0], std::pair(std::string("item 50"), 0.0f));

    const LogCapture log;
    list.kind = [](int index) { return index; };
    list.SetCount(3);
    EXPECT_EQ(See(list).size(), 2u);
    EXPECT_EQ(log.Count(LogLevel::Error, "no template for items of kind 2"), 1);
}

TEST_F(ListViewTest, ScrollsSmoothly) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100);
    list.SetCount(100);
    int arrivals = 0;
    const auto arrived = [&] { ++arrivals; };
    EXPECT_TRUE(list.SmoothScrollTo(10, 0.5f, centred, arrived));
    EXPECT_TRUE(list.SmoothScrollTo(50, 0.5f, centred, arrived)) << "the latest one counts";
    Wait(15);
    EXPECT_TRUE(list.Scrolling());
    EXPECT_NEAR(list.Offset().y, 4850 / 2.0f, 400);
    Wait(16);
    EXPECT_FALSE(list.Scrolling());
    EXPECT_EQ(list.Offset().y, 4850);
    EXPECT_EQ(arrivals, 1);

    EXPECT_TRUE(list.SmoothScrollTo(99, 0.5f));
    EXPECT_TRUE(list.SmoothScrollTo(10, 0, at_start, arrived));
    EXPECT_EQ(list.Offset().y, 1000);
    EXPECT_EQ(arrivals, 2);
    EXPECT_FALSE(list.SmoothScrollTo(-1, 0));
    EXPECT_FALSE(list.SmoothScrollTo(100, 0));

    // The player takes hold of it.
    EXPECT_TRUE(list.SmoothScrollTo(99, 0.5f, at_start, arrived));
    Wait(5);
    Hold({200, 200});
    EXPECT_FALSE(list.Scrolling());
    Hold({200, 240});
    EXPECT_TRUE(list.Dragged());
    EXPECT_FALSE(list.SmoothScrollTo(5, 0.5f));
    Hover({200, 240});
    EXPECT_FALSE(list.Dragged());
    EXPECT_EQ(arrivals, 2);

    // What it goes to is taken away.
    EXPECT_TRUE(list.SmoothScrollTo(99, 0.5f, at_start, arrived));
    list.SetCount(50);
    Wait(40);
    EXPECT_FALSE(list.Scrolling());
    EXPECT_EQ(arrivals, 3);
}

TEST_F(ListViewTest, PullsComeToRestAtAPage) {
    ListView& book = MakeList(ScrollView::Axes::Horizontal);
    book.snaps = true;
    book.AddTemplate("page", AreaLayout::Fill());
    book.SetCount(5);
    std::vector<int> reached;
    book.snapped.Add([&](int page) { reached.push_back(page); });
    const auto rest = [&] {
        Wait(40);
        return See(book);
    };
    Pull({350, 300}, {-200, 0}, 20);
    EXPECT_EQ(rest(), (Seen{{"item 1", 0}}));
    Pull({300, 300}, {-40, 0}, 2);
    EXPECT_EQ(rest(), (Seen{{"item 2", 0}})) << "a short flick turns one page";
    Pull({200, 300}, {40, 0}, 30);
    EXPECT_EQ(rest(), (Seen{{"item 2", 0}})) << "a slow small pull does not";
    display.Feed({.pointer = {200, 300}, .wheel = {0, -1}});
    EXPECT_EQ(rest(), (Seen{{"item 3", 0}}));
    display.Feed({.pointer = {200, 300}});
    EXPECT_EQ(reached, (std::vector{1, 2, 2, 3}));

    // A press on the way stops it; letting go sends it on.
    book.SmoothScrollTo(0, 0.5f);
    Wait(10);
    Tap({200, 300});
    const float place = rest()[0].second;
    EXPECT_EQ(place, 0);

    // Also at its end, where nothing more would move.
    book.ScrollTo(3);
    Pull({390, 300}, {-320, 0});
    Tap({200, 300});
    EXPECT_EQ(rest(), (Seen{{"item 4", 0}}));
    EXPECT_EQ(reached.back(), 4);
}

TEST_F(ListViewTest, PagesAreTheObjectsThemselves) {
    ListView& book = MakeList(ScrollView::Axes::Horizontal);
    book.draw = {};
    std::vector<SceneObject*> pages;
    for (int i = 0; i < 3; ++i) {
        pages.push_back(
            &AddWidget<Text>(book.Object(), Concat("page ", i), AreaLayout::Fill(), Concat(i)).Object());
        book.UsePage(*pages.back());
    }
    book.SetCount(3);
    for (const int page : {2, 0, 1}) {
        book.ScrollTo(page);
        EXPECT_EQ(book.RowOf(page), pages[static_cast<size_t>(page)]);
        EXPECT_EQ(See(book), (Seen{{Concat(page), 0}}));
    }
    Area::Of(book.Object())->SetSize({500, 400});
    runtime.Frame();
    EXPECT_EQ(See(book), (Seen{{"1", 0}}));
    EXPECT_EQ(Area::Of(*pages[1])->Size(), (Vec2{500, 400}));
}

TEST_F(ListViewTest, OneInARowOfAnotherTakesDragsAlongItsOwnAxis) {
    ListView& list = MakeList();
    SceneObject& row = list.AddTemplate("row", 200);
    ListView& inner = AddWidget<ListView>(row, "strip", AreaLayout::Fill(), ScrollView::Axes::Horizontal);
    inner.AddTemplate("cell", 100).Add<Button>("cell");
    list.draw = [](SceneObject& shown, int) {
        ListView& strip = *shown.GetBelow<ListView>();
        strip.draw = [](SceneObject&, int) {};
        strip.SetCount(20);
    };
    list.SetCount(20);
    runtime.Frame();
    ListView& strip = *list.RowOf(0)->GetBelow<ListView>();
    ASSERT_TRUE(strip.RowOf(0));
    Pull({300, 450}, {-60, 10});
    EXPECT_GT(strip.Offset().x, 0);
    EXPECT_EQ(list.Offset().y, 0);
    Pull({300, 350}, {-10, 60});
    EXPECT_GT(list.Offset().y, 0);

    // One that may not be moved leaves all drags to what lies around it.
    list.ScrollTo(0);
    strip.ScrollTo(0);
    strip.SetMovable(false);
    Pull({300, 450}, {-60, 61});
    EXPECT_EQ(strip.Offset().x, 0);
    EXPECT_GT(list.Offset().y, 0);
}

TEST_F(ListViewTest, ButtonsOnRowsMeanTheItemThatIsSeen) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100).Add<Button>();
    std::vector<int> clicks;
    std::vector<PointerStep> pulls;  // what a gesture at the edge of the list goes by
    list.draw = [&](SceneObject& row, int index) {
        Button& button = *row.Get<Button>();
        button.clicked.Clear();
        button.clicked.Add([&clicks, index] { clicks.push_back(index); });
    };
    auto& listener = list.Object().Add<PointerListener>();
    for (const PointerStep step : {PointerStep::BeginDrag, PointerStep::EndDrag}) {
        listener.On(step).Add([&](const PointerEvent& event) { pulls.push_back(event.step); });
    }
    list.SetCount(100);
    Pull({200, 450}, {0, -100});
    EXPECT_EQ(list.Normalized().y, 1);
    EXPECT_EQ(pulls, (std::vector{PointerStep::BeginDrag, PointerStep::EndDrag}));
    Tap({200, 450});
    list.ScrollTo(70);
    Tap({200, 350});
    EXPECT_EQ(clicks, (std::vector{0, 71})) << "a pull clicks nothing";
}

// Two ask for friendship: who refuses the first one by a double tap hasn't read the second.
TEST_F(ListViewTest, ADoubleTapDoesNotAnswerTheNextItem) {
    ListView& list = MakeList();
    std::vector<int> people = {1, 2, 3};
    std::vector<int> refused;
    SceneObject& row = list.AddTemplate("row", 100);
    AddWidget<Button>(row, "refuse", AreaLayout::Fill(), "refuse");
    list.draw = [&](SceneObject& row, int index) {
        auto& button = *row.GetBelow<Button>();
        button.clicked.Clear();
        button.clicked.Add([&, index] {
            refused.push_back(people[static_cast<size_t>(index)]);
            people.erase(people.begin() + index);
            list.SetCount(static_cast<int>(people.size()));
        });
    };
    list.SetCount(3);
    runtime.Frame();
    Tap({200, 450});
    Tap({200, 450});
    EXPECT_THAT(refused, testing::ElementsAre(1));
    WaitForNextTap();
    // The answer may also come while he presses.
    Hold({200, 450});
    people.erase(people.begin());
    list.SetCount(1);
    Hover({200, 450});
    EXPECT_THAT(refused, testing::ElementsAre(1));
}

TEST_F(ListViewTest, MistakesLeaveALineInTheLog) {
    const LogCapture log;
    ListView& list = MakeList();
    list.SetCount(10);
    runtime.Frame();
    EXPECT_EQ(log.Count(LogLevel::Error, "canvas/list has items but no template"), 1);

    list.AddTemplate("row", 0);
    list.SetCount(10);
    runtime.Frame();
    EXPECT_EQ(log.Count(LogLevel::Error, "a template without a size"), 1);
    EXPECT_EQ(See(list), Seen());

    Area::Of(list.Object().Child(1))->SetSize({300, 100});
    list.draw = [](SceneObject&, int index) {
        if (index == 1) Throw(ErrorKind::NullReference, "no hero");
    };
    list.SetCount(10);
    EXPECT_EQ(log.Count(LogLevel::Error, "no hero"), 1);
    EXPECT_TRUE(list.RowOf(3)) << "the others are drawn";
}

TEST_F(ListViewTest, DrawingMayChangeTheList) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100);
    std::vector<std::string> names = {"a", "b", "c", "d"};
    list.draw = [&](SceneObject& row, int index) {
        row.GetOrAdd<Text>().SetValue(names[static_cast<size_t>(index)]);
        if (index == 2 && names.size() == 4) {
            names = {"x", "y"};
            list.SetCount(2);
        }
    };
    list.SetCount(4);
    EXPECT_EQ(See(list), (Seen{{"x", 0}, {"y", 100}}));

    const LogCapture log;
    list.draw = [&](SceneObject&, int) { list.SetCount(2); };
    list.SetCount(2);
    EXPECT_EQ(log.Count(LogLevel::Error, "change their own list without end"), 1);

    list.draw = [&](SceneObject&, int) { list.Object().DestroyNow(); };
    list.SetCount(2);
    runtime.Frame();
    EXPECT_FALSE(root.Find("list"));
}

TEST_F(ListViewTest, FilledWhileHiddenItDrawsWhenItsRowsCanListen) {
    struct Entry : Component {
        void OnCreate() override { ready = true; }
        bool ready = false;
    };
    ListView& list = MakeList();
    list.AddTemplate("row", 100).Add<Entry>();
    int unready = 0;
    list.draw = [&](SceneObject& row, int) {
        ++draws;
        unready += row.Get<Entry>()->ready ? 0 : 1;
    };
    list.Object().SetActive(false);
    list.SetCount(10);
    list.ScrollTo(2);
    EXPECT_EQ(draws, 0);
    list.Object().SetActive(true);
    runtime.Frame();
    EXPECT_EQ(draws, 4);
    EXPECT_EQ(unready, 0);
    EXPECT_EQ(list.Offset().y, 200);
}

TEST_F(ListViewTest, AnEmptyListSaysSoOnceItIsKnown) {
    ListView& list = MakeList();
    list.AddTemplate("row", 100);
    const Image blank = Shot();
    list.SetEmptyText("暂无邮件");
    EXPECT_EQ(Shot().pixels, blank.pixels) << "nobody knows yet";
    list.SetCount(0);
    EXPECT_NE(Shot().pixels, blank.pixels);
    list.SetCount(1);
    list.draw = {};
    list.Remove(0, 1);
    EXPECT_NE(Shot().pixels, blank.pixels);
}

}  // namespace
}  // namespace engine
