#include "ui/lists/list_adapter.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"
#include "ui/lists/fixed_pages.h"
#include "ui/team_preparation/pages/preset_page.h"

namespace game {
namespace {

using engine::Area;
using engine::AreaLayout;
using engine::Component;
using engine::Concat;
using engine::ListView;
using engine::Ref;
using engine::SceneObject;
using engine::ScrollView;
using engine::Text;
using engine::UiTest;
using engine::Widget;

// ---- entry views and their adapters

struct NumberItem : Component {
    void SetData(int number) { shown = Concat(number); }
    std::string shown;
};
struct NumberListAdapter : ListOf<int, NumberItem> {};
struct NumberGridAdapter : HoldingEnd<GridOf<int, NumberItem>> {};

struct Player {
    std::string name;
    int power;
};
struct RankRow {
    Player player;
    int rank;
};
struct RankItem : Component {
    void SetData(const Player& player, int rank) { shown = Concat(rank, " ", player.name); }
    std::string shown;
};
struct RankListAdapter : ListOf<RankRow, RankItem, &RankRow::player, &RankRow::rank> {
    void SetData(const std::vector<Player>& players) {
        int rank = 0;
        Fill(players, [&](const Player& player) { return RankRow{player, ++rank}; });
    }
};

// One that draws with what it knows itself.
class ChosenListAdapter : public ListAdapter<int, NumberItem> {
  public:
    int chosen = 0;

  protected:
    void Draw(NumberItem& entry, const int& item, int index) override {
        entry.shown = Concat(index, item == chosen ? " chosen" : "");
    }
};

struct Gap {};
struct MixedAdapter
    : MixedListOf<Kind<int, NumberItem>, Kind<RankRow, RankItem, &RankRow::player, &RankRow::rank>,
                  Kind<Gap, void>> {};

class ListAdapterTest : public UiTest {
  protected:
    // With a window of 300 x 400 points.
    template <class Entry>
    ListView& MakeList(ScrollView::Axes axes = ScrollView::Axes::Vertical) {
        ListView& list = Put<ListView>(root, "list", {100, 100, 300, 400}, axes);
        list.spacing = 0;
        list.AddTemplate("row", 100).Add<Entry>();
        return list;
    }
    template <class Adapter, class Entry>
    Adapter& Start() {
        auto& adapter = MakeList<Entry>().Object().template Add<Adapter>();
        runtime.Frame();
        return adapter;
    }
    template <class Entry = NumberItem>
    static std::vector<std::string> See(const Component& adapter) {
        std::vector<std::string> seen;
        const ListView& list = *adapter.Object().Get<ListView>();
        for (int i = 0; i < list.Count(); ++i) {
            if (SceneObject* row = list.RowOf(i)) seen.push_back(row->Get<Entry>()->shown);
        }
        return seen;
    }
};
using Texts = std::vector<std::string>;

TEST_F(ListAdapterTest, AFillBeforeItHasStartedIsLost) {
    struct Screen : Component {
        void OnShow() override {
            adapter->SetData({1, 2, 3});
            if (waits) StartRoutine(FillLater());
        }
        engine::Routine FillLater() {
            co_await engine::EndOfFrame();
            adapter->SetData({4, 5});
            adapter->SetNormalizedPosition(1);
        }
        Ref<NumberListAdapter> adapter;
        bool waits = false;
    };
    const engine::LogCapture log;
    root.SetActive(false);
    auto& adapter = MakeList<NumberItem>().Object().Add<NumberListAdapter>();
    auto& screen = root.Add<Screen>();
    screen.adapter = adapter;
    screen.waits = true;
    EXPECT_FALSE(adapter.IsInitialized());
    root.SetActive(true);
    EXPECT_FALSE(adapter.Data);
    adapter.AddItemsAt(0, {1});
    adapter.RemoveItemsFrom(0, 1);
    runtime.Frame();
    EXPECT_TRUE(adapter.IsInitialized());
    EXPECT_EQ(See(adapter), (Texts{"4", "5"}));
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(ListAdapterTest, FillsLaterOnceAndOnlyWhileItIsSeen) {
    auto& adapter = Start<NumberListAdapter, NumberItem>();
    const auto fill = [&](int first) {
        return [&adapter, first] {
            std::vector<int> numbers;
            for (int i = 0; i < 20; ++i) numbers.push_back(first + i);
            adapter.SetData(numbers);
        };
    };
    const auto first_seen = [&] { return See(adapter).front(); };
    FillLater(adapter, fill(100));
    EXPECT_EQ(adapter.GetItemsCount(), 0);
    runtime.Frame();
    adapter.ScrollTo(15);
    EXPECT_NE(first_seen(), "100");

    // The list has been pulled. Who wants it back at its start gets that, even if others fill it again.
    FillLater(adapter, fill(200), Then::ToStart);
    FillLater(adapter, fill(300));
    runtime.Frame();
    EXPECT_EQ(first_seen(), "300");
    adapter.ScrollTo(15);
    FillLater(adapter, fill(400));
    runtime.Frame();
    EXPECT_NE(first_seen(), "400");

    // What comes while it's hidden waits for the next showing, also what hiding has cut off.
    FillLater(adapter, fill(500), Then::ToStart);
    root.SetActive(false);
    runtime.Frame();
    EXPECT_EQ(adapter.Data->front(), 400);
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(first_seen(), "500");
    adapter.ScrollTo(15);
    root.SetActive(false);
    FillLater(adapter, fill(600));
    FillLater(adapter, fill(700));
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(adapter.Data->front(), 700);
    EXPECT_NE(first_seen(), "700") << "nobody has asked for its start";
    adapter.SetData({1});
    root.SetActive(false);
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(first_seen(), "1") << "each fill is done once";
    FillLater(Widget<NumberListAdapter>(), fill(800));
}

TEST_F(ListAdapterTest, AScreenThatIsShownFillsItsListAnew) {
    struct Screen : Component {
        void OnShow() override {
            if (is_filled) FillLater(list, [this] { list->SetData({2}); });
        }
        Ref<NumberListAdapter> list;
        bool is_filled = true;
    };
    auto& screen = root.Add<Screen>();
    screen.list = Start<NumberListAdapter, NumberItem>();
    root.SetActive(false);
    FillLater(screen.list, [&] { screen.list->SetData({1}); });
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(See(*screen.list), (Texts{"2"}));

    // Hidden again before its list has noticed, by somebody between them.
    struct Hider : Component {
        void OnShow() override {
            if (std::exchange(hides, false)) Object().Root().SetActive(false);
        }
        bool hides = false;
    };
    auto& hider = root.Add<Hider>();
    screen.list->SetData({});
    root.SetActive(false);
    hider.hides = true;
    root.SetActive(true);
    runtime.Frame();
    screen.is_filled = false;
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(See(*screen.list), (Texts{"2"}));
}

TEST_F(ListAdapterTest, ACopyOfAHiddenListIsntFilledWithIt) {
    auto& list = Start<NumberListAdapter, NumberItem>();
    root.SetActive(false);
    int fills = 0;
    FillLater(list, [&] { ++fills; });
    SceneObject::Copy(list.Object(), &root);
    root.SetActive(true);
    runtime.Frame();
    EXPECT_EQ(fills, 1);
}

TEST_F(ListAdapterTest, ShowsItsLatestItems) {
    auto& adapter = Start<NumberListAdapter, NumberItem>();
    std::vector<int> numbers(500);
    for (size_t i = 0; i < numbers.size(); ++i) numbers[i] = static_cast<int>(i);
    adapter.SetData(numbers);
    EXPECT_EQ(See(adapter), (Texts{"0", "1", "2", "3"}));
    adapter.ScrollTo(100);
    EXPECT_EQ(See(adapter), (Texts{"100", "101", "102", "103"}));
    adapter.SetData({7, 8});
    EXPECT_EQ(See(adapter), (Texts{"7", "8"}));
    adapter.AddItemsAt(0, {5, 6});
    adapter.InsertOneAtEnd(9);
    adapter.RemoveOne(1);
    EXPECT_EQ(See(adapter), (Texts{"5", "7", "8", "9"}));
    EXPECT_EQ(adapter.GetItemsCount(), 4);
    EXPECT_THROW(adapter.RemoveOne(4), engine::Error);
    EXPECT_EQ(adapter.Data->size(), 4u);

    adapter.RetrieveDataAndUpdate(3);
    runtime.Frame(0.4);
    EXPECT_EQ(adapter.GetItemsCount(), 4);
    runtime.Frame(0.2);
    EXPECT_EQ(adapter.GetItemsCount(), 7);
    adapter.SetData({});
    EXPECT_EQ(See(adapter), Texts());
}

TEST_F(ListAdapterTest, PositionsGoFromTheTopAndFromTheLeft) {
    auto& down = Start<NumberListAdapter, NumberItem>();
    down.SetData(std::vector<int>(100));
    EXPECT_EQ(down.GetNormalizedPosition(), 1);
    down.SetNormalizedPosition(0);
    EXPECT_TRUE(down.Object().Get<ListView>()->RowOf(99));
    auto& right = MakeList<NumberItem>(ScrollView::Axes::Horizontal).Object().Add<NumberListAdapter>();
    runtime.Frame();
    right.SetData(std::vector<int>(100));
    EXPECT_EQ(right.GetNormalizedPosition(), 0);
    right.SetNormalizedPosition(1);
    EXPECT_TRUE(right.Object().Get<ListView>()->RowOf(99));
}

TEST_F(ListAdapterTest, EntriesTakeWholeItemsOrTheirFields) {
    auto& ranks = Start<RankListAdapter, RankItem>();
    ranks.SetData({{"Ann", 30}, {"Bo", 20}});
    EXPECT_EQ(See<RankItem>(ranks), (Texts{"1 Ann", "2 Bo"}));

    auto& chosen = Start<ChosenListAdapter, NumberItem>();
    chosen.SetData({5, 6});
    chosen.chosen = 6;
    chosen.ListChanged();
    EXPECT_EQ(See(chosen), (Texts{"0", "1 chosen"}));
}

TEST_F(ListAdapterTest, GridsHoldTheirEnd) {
    ListView& list = Put<ListView>(root, "list", {100, 100, 300, 400});
    list.AddTemplate("cell", AreaLayout::At(0, 0, 90, 92)).Add<NumberItem>();
    auto& grid = list.Object().Add<NumberGridAdapter>();
    runtime.Frame();
    grid.SetData(std::vector<int>(90));
    EXPECT_EQ(grid.GetNormalizedPosition(), 1) << "a first fill begins at the top";
    EXPECT_EQ(See(grid).size(), 12u);
    grid.ScrollTo(45);
    const float end = 30 * 100 - list.Offset().y;
    grid.SetData(std::vector<int>(120));
    EXPECT_EQ(40 * 100 - list.Offset().y, end);
}

TEST_F(ListAdapterTest, AChatFollowsItsNewestLine) {
    struct Line : Component {
        void SetData(const std::string& text) { Object().Get<Text>()->SetValue(text); }
    };
    struct ChatAdapter : ListOf<std::string, Line> {};
    ListView& list = Put<ListView>(root, "chat", {100, 100, 300, 400});
    SceneObject& row = list.AddTemplate("line", 20);
    row.Add<Text>("", Text::Style{.lines = Text::any_number});
    row.Add<Line>();
    Area::Of(row)->SetFit(Area::Fit::Height);
    auto& chat = list.Object().Add<ChatAdapter>();
    runtime.Frame();
    const auto line = [](int number) { return Concat("line ", number, number % 3 ? "" : "\n\nand more"); };
    std::vector<std::string> lines;
    for (int i = 0; i < 50; ++i) lines.push_back(line(i));
    const auto newest_is_whole = [&] {
        return chat.GetNormalizedPosition() == 0 && list.RowOf(49) &&
               std::abs(Area::Of(*list.RowOf(49))->ScreenRect().y - 100) < 0.1f;
    };

    chat.SetData(lines);
    EXPECT_EQ(chat.GetNormalizedPosition(), 1);
    EXPECT_TRUE(chat.SmoothScrollTo(49, 0.2f));
    for (int i = 0; i < 13; ++i) runtime.Frame();
    EXPECT_TRUE(newest_is_whole());
    // The oldest one goes when another comes.
    for (int i = 50; i < 60; ++i) {
        chat.RemoveOne(0);
        chat.InsertOneAtEnd(line(i), Edge::End);
        EXPECT_TRUE(newest_is_whole()) << i;
        runtime.Frame();
        EXPECT_TRUE(newest_is_whole()) << i;
    }
    // Who reads older ones is told apart.
    display.Feed({.pointer = {200, 300}, .wheel = {0, 2}});
    runtime.Frame();
    EXPECT_GT(chat.GetNormalizedPosition(), 0);
}

TEST_F(ListAdapterTest, MixedListsDrawEachKindOnItsOwnRow) {
    ListView& list = MakeList<NumberItem>();
    list.AddTemplate("player", 50).Add<RankItem>();
    list.AddTemplate("gap", 20);
    auto& adapter = list.Object().Add<MixedAdapter>();
    runtime.Frame();
    const engine::LogCapture log;
    adapter.SetData({1, Gap(), 2, RankRow{{"Ann", 30}, 4}});
    EXPECT_EQ(list.RowOf(2)->Get<NumberItem>()->shown, "2");
    EXPECT_EQ(Area::Of(*list.RowOf(1))->Size().y, 20);
    EXPECT_EQ(list.RowOf(3)->Get<RankItem>()->shown, "4 Ann");
    EXPECT_TRUE(log.Lines().empty());
}

TEST_F(ListAdapterTest, MistakesLeaveOneLineInTheLog) {
    const engine::LogCapture log;
    auto& lost = Put<Area>(root, "lost", {0, 0, 10, 10}).Object().Add<NumberListAdapter>();
    runtime.Frame();
    lost.SetData({1, 2});
    lost.ScrollTo(1);
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "NumberListAdapter at canvas/lost has no list"), 1);
    auto& wrong = Start<NumberListAdapter, RankItem>();
    wrong.SetData({1, 2});
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "have no NumberItem"), 1);

    // A field of a screen whose layout has no such list.
    const Widget<NumberListAdapter> absent;
    absent->SetData({1});
    absent->SetNormalizedPosition(1);
    EXPECT_FALSE(absent->SmoothScrollTo(0, 1));
    EXPECT_EQ(log.Lines().size(), 2u);
}

TEST_F(ListAdapterTest, ListsInRowsStartAnew) {
    struct StripItem : Component {
        void SetData(int first) { StartRoutine(Fill(first)); }
        engine::Routine Fill(int first) {
            co_await engine::EndOfFrame();
            Object().GetBelow<NumberListAdapter>()->SetData({first, first + 1});
        }
    };
    struct StripListAdapter : ListOf<int, StripItem> {};
    ListView& list = MakeList<StripItem>();
    SceneObject& row = *list.Object().Find("row");
    ListView& strip = AddWidget<ListView>(row, "strip", AreaLayout::Fill(), ScrollView::Axes::Horizontal);
    strip.AddTemplate("cell", 50).Add<NumberItem>();
    strip.Object().Add<NumberListAdapter>();
    auto& adapter = list.Object().Add<StripListAdapter>();
    runtime.Frame();
    adapter.SetData({10, 20, 30, 40, 50, 60, 70, 80});
    const auto strip_of = [&](int index) { return See(*list.RowOf(index)->GetBelow<NumberListAdapter>()); };
    runtime.Frame();
    EXPECT_EQ(strip_of(1), (Texts{"20", "21"}));
    adapter.ScrollTo(4);
    runtime.Frame();
    EXPECT_EQ(strip_of(6), (Texts{"70", "71"}));
}

TEST_F(ListAdapterTest, FixedPagesAreMovedAndReported) {
    struct SevenPagesAdapter : FixedPages {
        SevenPagesAdapter() : FixedPages(7) {}
    };
    ListView& book = Put<ListView>(root, "book", {100, 100, 300, 400}, ScrollView::Axes::Horizontal);
    for (int i = 0; i < 8; ++i) {
        book.UsePage(AddWidget<Text>(book.Object(), Concat(i), AreaLayout::Fill()).Object());
    }
    auto& pages = book.Object().Add<SevenPagesAdapter>();
    runtime.Frame();
    EXPECT_EQ(pages.GetItemsCount(), 7);
    std::vector<int> reached;
    pages.SetUpdateCellCallBack([&](int page) { reached.push_back(page); });
    EXPECT_TRUE(pages.ScrollToPage(3, false));
    EXPECT_EQ(reached, (std::vector{3}));
    EXPECT_EQ(book.RowOf(3)->Name(), "3");
    EXPECT_TRUE(pages.ScrollToPage(5, true));
    EXPECT_TRUE(pages.ScrollToPage(1, true));
    for (int i = 0; i < 31; ++i) runtime.Frame();
    EXPECT_EQ(reached, (std::vector{3, 1}));
    EXPECT_TRUE(book.RowOf(1)->Visible());
    EXPECT_FALSE(pages.ScrollToPage(7, true));
}

TEST_F(ListAdapterTest, PagesOfAPresetBeginAtTheTopAgain) {
    ListView& book = Put<ListView>(root, "book", {100, 100, 300, 400});
    for (int i = 0; i < 3; ++i)
        book.UsePage(AddWidget<Text>(book.Object(), Concat(i), AreaLayout::Fill()).Object());
    auto& pages = book.Object().Add<PrepareForWarEditListAdapter>();
    runtime.Frame();
    pages.SetNormalizedPosition(0);
    EXPECT_EQ(pages.GetNormalizedPosition(), 0);
    book.Object().SetActive(false);
    book.Object().SetActive(true);
    runtime.Frame();
    EXPECT_EQ(pages.GetNormalizedPosition(), 1);
}

}  // namespace
}  // namespace game
