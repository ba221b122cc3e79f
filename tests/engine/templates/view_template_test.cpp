/*
 * Makes views from their lists of fields and checks what comes out. EveryView takes each sample
 * through its whole life on three screen widths: load, show, check the places, press the buttons,
 * hide and destroy, with a new Runtime and Display each time. ViewTemplateTest uses small views
 * made for single rules, such as what goes inside what, what starts hidden, what lies in front and
 * what a touch beside a window does. The last test covers the splitting of names into words.
 */
#include "engine/templates/view_template.h"

#include <gmock/gmock.h>
#include <set>

#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/captions.h"
#include "engine/ui/canvas.h"
#include "engine/ui/list_view.h"
#include "tests/engine/templates/sample_views.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {

namespace {

// ---- every view, on every screen

bool Draws(const SceneObject& object) {
    return object.GetBelow<Graphic>() != nullptr;
}

// Made to lie behind the others.
bool IsBackground(const SceneObject& object) {
    // Not every object has a button, so its style is asked for only after the null check.
    const auto* button = object.Get<Button>();
    return object.Name() == "window" || (button && button->CurrentStyle() == Button::Style::Row);
}

// On a screen of this width.
class EveryView : public testing::TestWithParam<int> {
  protected:
    // Walks down the tree and compares each child with the siblings before it, so a pair is
    // checked once. Children of different parents are not compared. Once scrolls is true it stays
    // true for everything below.
    void CheckPlaces(const SceneObject& object, bool scrolls) {
        const Rect screen = {0, 0, static_cast<float>(host->Width()), static_cast<float>(host->Height())};
        std::vector<const SceneObject*> seen;
        for (const SceneObject* child : object.Children()) {
            // Leaves out the whole branch, not just this object, since the descent comes later.
            if (!child->Active() || !Draws(*child)) continue;
            const Rect area = Area::Of(*child)->ScreenRect();
            if (!scrolls) {
                // Half a pixel is allowed on every side for rounding.
                EXPECT_GE(area.x, -0.5f) << child->Path();
                EXPECT_GE(area.y, -0.5f) << child->Path();
                EXPECT_LE(area.Max().x, screen.width + 0.5f) << child->Path();
                EXPECT_LE(area.Max().y, screen.height + 0.5f) << child->Path();
            }
            if (const auto* text = child->Get<Text>()) {
                EXPECT_EQ(text->FittingBytes(), text->Value().size()) << child->Path() << " is cut off";
            }
            // The scroll view itself was still held to the screen, as its own check used the flag
            // of its parent; only its content is exempt.
            CheckPlaces(*child, scrolls || child->Get<ScrollView>());
            // Its children have been checked by now. Not being added to seen is what lets later
            // siblings lie on it.
            if (IsBackground(*child)) continue;
            for (const SceneObject* other : seen) {
                const Rect common = Intersection(area, Area::Of(*other)->ScreenRect());
                // Less than one pixel in either direction counts as touching: areas from 0 to 100
                // and from 99.5 to 200 share only 0.5.
                EXPECT_TRUE(common.width < 1 || common.height < 1)
                    << child->Path() << " lies over " << other->Name();
            }
            seen.push_back(child);
        }
    }

    static void Point(Vec2 place, bool held) {
        // Pressing and releasing are separate calls with a frame each, so the runtime sees both
        // steps of a click.
        Display::Current().Feed({.pointer = place, .held = held, .pressed = held, .released = !held});
        Runtime::Current().Frame();
    }

    // Presses all buttons that are there now, as a player finds them. Answers how many there were.
    int PressAll(SceneObject& object) {
        int count = 0;
        // A copy of the list, because the presses run frames and these may add or remove children
        // during the loop.
        const std::vector<SceneObject*> children(object.Children().begin(), object.Children().end());
        for (SceneObject* child : children) {
            if (!child->Visible()) continue;
            // What lies inside comes first, so a button within another is pressed before the outer
            // one.
            count += PressAll(*child);
            auto* button = child->Get<Button>();
            // Entries of a list are not pressed.
            if (!button || child->GetAbove<ListView>()) continue;
            if (auto* scroll = child->GetAbove<ScrollView>()) {
                const Area& window = *Area::Of(scroll->Object());
                // The way from the button to the middle of the window is in screen pixels, while
                // the offset is in units of the canvas. A button at y 900 in a window centred on
                // 500 gives -400, which at scale 2 changes the offset by -200.
                const float way = window.ScreenRect().Center().y - Area::Of(*child)->ScreenRect().Center().y;
                const float scale = child->GetAbove<Canvas>()->Scale();
                scroll->SetOffset(scroll->Offset() + Vec2{0, way / scale});
                // The new offset must have moved the button before its place is read below.
                Runtime::Current().Frame();
            }
            int clicks = 0;
            button->clicked.Add(engine::Callback<void()>([&clicks] { ++clicks; }));
            const Vec2 place = Area::Of(*child)->ScreenRect().Center();
            Point(place, true);
            Point(place, false);
            // None would mean that something covers the button or that it missed the press; two,
            // that it answered twice.
            EXPECT_EQ(clicks, 1) << child->Path();
            ++count;
        }
        return count;
    }

    // From its address to its end.
    void Try(const SampleView& sample) {
        // Begins before anything is made, so messages from loading count as well.
        const LogCapture log;
        host->BeginFrame();
        Runtime runtime;
        // Built on the host and the runtime, so it comes after both and goes before them.
        const Display display(*host, runtime);
        SceneObject& canvas = SceneObject::Make("canvas");
        canvas.Add<Canvas>();
        // Must come before Instantiate, which asks for the same address with ".prefab" at its end.
        DefineView("mainui/sample", sample.about);
        const auto load = Assets::Current().Instantiate("mainui/sample.prefab", &canvas);
        runtime.Run([&] { return load->Done(); });
        SceneObject& view = *load->Result();
        // Checked before the test activates the view itself.
        EXPECT_EQ(view.Active(), !sample.about.starts_hidden);

        view.SetActive(true);
        // Lists get their entries when they start, and the layout needs frames to settle before
        // places mean anything.
        for (int i = 0; i < 4; ++i) runtime.Frame();
        CheckPlaces(view, false);
        PressAll(view);
        view.SetActive(false);
        // Lets the view react to being hidden while it still exists. Destroy also gets a frame to
        // take effect, so trouble on the way out is logged before the count.
        runtime.Frame();
        view.Destroy();
        runtime.Frame();
        EXPECT_EQ(log.Count(LogLevel::Error) + log.Count(LogLevel::Warning), 0)
            << (log.Lines().empty() ? "" : log.Lines().back().message);
    }

    // Widths up to 1280 get a height of 720, wider ones 1080, so 2400 is a longer screen than the
    // 16:9 of the other two. The samples of one test share this host.
    const std::unique_ptr<Host> host = Host::MakeOffscreen(GetParam(), GetParam() > 1280 ? 1080 : 720);
};

TEST_P(EveryView, ShowsNothingCutOffAndAnswersEveryPress) {
    for (const SampleView& sample : SampleViews()) {
        SCOPED_TRACE(sample.name);
        Try(sample);
    }
}

INSTANTIATE_TEST_SUITE_P(Widths, EveryView, testing::Values(1280, 1920, 2400));

// ---- what is made of which field

struct DialogUI : View {
    void ListFields(FieldList& list) override;
    void Open(const std::string&) {}
    Widget<Button> ok_button;
};
FIELDS(DialogUI, ok_button);

// PageItem and PageUI name each other, so one has to be declared ahead.
struct PageUI;
struct PageItem : View {
    void ListFields(FieldList& list) override;
    Widget<PageUI> pageUI;
    Widget<Text> name_text;
};
struct PageUI : View {
    void ListFields(FieldList& list) override;
    Widget<PageItem> item;
    Widget<DialogUI> dialogUI;
    Widget<Button> buy_button, cancel_button;
    Widget<Text> buy_text;
    Widget<SceneObject> price_gob, detail_gob, moment_gob, error_gob;
    Widget<Text> price_text, time_text;
    std::vector<Widget<Text>> lines;
    Template<PageItem> row;
};
FIELDS(PageItem, pageUI, name_text);
// buy_text and price_text stand beside buy_button and price_gob here without In; that they end up
// inside them has to come from their names.
FIELDS(PageUI, item, dialogUI, buy_button, cancel_button, buy_text, price_gob, price_text,
       In(detail_gob, In(moment_gob, time_text)), Hidden(error_gob), lines, row);

class ViewTemplateTest : public UiTest {};

TEST_F(ViewTemplateTest, MakesWhatTheFieldsSay) {
    SceneObject& object = SceneObject::Make("page", root);
    auto& page = MakeView<PageUI>(object);
    runtime.Frame();

    EXPECT_EQ(page.item->pageUI, &page) << "a view knows the one around it";
    EXPECT_EQ(page.buy_text->Object().Parent(), &page.buy_button->Object()) << "it's what the button reads";
    EXPECT_EQ(page.price_text->Object().Parent(), page.price_gob.Get()) << "its row can be hidden";
    EXPECT_EQ(page.time_text->Object().Path(), "canvas/page/detail_gob/moment_gob/time_text");
    EXPECT_EQ(page.lines.size(), 4u);
    // Not marked Hidden in FIELDS, unlike error_gob, and yet it has to start inactive.
    EXPECT_FALSE(page.dialogUI.Active());
    EXPECT_FALSE(page.error_gob.Active());
    EXPECT_FALSE(page.row.Active());
    // The two buttons have the same type, so only their names can tell which is the main one.
    EXPECT_EQ(page.buy_button->CurrentStyle(), Button::Style::Main);
    EXPECT_EQ(page.cancel_button->CurrentStyle(), Button::Style::Plain);

    // The template stays inactive, but its copy is seen. The copy's fields point to its own
    // children, while pageUI still leads to the page around it.
    PageItem& copy = page.row.Copy();
    EXPECT_TRUE(copy.Object().Visible());
    EXPECT_EQ(copy.name_text->Object().Parent(), &copy.Object());
    EXPECT_EQ(copy.pageUI, &page);
}

// Always there, and seen only when something is wrong.
struct ErrorWatcher : View {
    void ListFields(FieldList& list) override;
    Widget<SceneObject> panel_gob;
    Widget<Button> retry_button;
};
// In a corner, over everything.
struct VersionLabel : View {
    void ListFields(FieldList& list) override;
    Widget<SceneObject> version_gob;
    Widget<Text> version_text;
};
struct CanvasUI : View {
    void ListFields(FieldList& list) override;
    Widget<SceneObject> login_gob, shopRoot;
    Widget<PageUI> pageUI;
    Widget<DialogUI> dialogUI;
    Widget<ErrorWatcher> errorWatcher;
    Widget<VersionLabel> versionLabel;
};
FIELDS(ErrorWatcher, In(panel_gob, retry_button));
FIELDS(VersionLabel, In(version_gob, version_text));
FIELDS(CanvasUI, errorWatcher, In(Hidden(login_gob), pageUI), dialogUI, shopRoot, versionLabel);

TEST_F(ViewTemplateTest, ViewsOfACanvasHaveTheScreenAndTheLatestLiesInFront) {
    auto& canvas = MakeView<CanvasUI>(root);
    runtime.Frame();
    const Vec2 middle = {640, 360};
    // The watcher's panel, the dialog and login_gob are all inactive now, and the objects that
    // hold them must not catch touches either.
    EXPECT_THAT(Pointer::HitsAt(middle), testing::IsEmpty()) << "nothing is in the way of what lies behind";
    // Each screen is opened while the earlier ones stay open. errorWatcher is first in FIELDS but
    // opened last and still has to be in front, so the order of opening decides and not that of
    // the fields.
    for (const Ref<SceneObject>& screen :
         {Ref(canvas.dialogUI->Object()), Ref(*canvas.login_gob), Ref(*canvas.errorWatcher->panel_gob)}) {
        screen->SetActive(true);
        EXPECT_TRUE(Pointer::HitsAt(middle).front()->IsBelow(*screen)) << screen->Path();
    }
    EXPECT_EQ(Area::Of(*canvas.shopRoot)->ScreenRect(), (Rect{0, 0, 1280, 720}));
    EXPECT_TRUE(canvas.versionLabel->version_text->Visible());
    EXPECT_EQ(canvas.versionLabel->version_gob->Find("window"), nullptr) << "it only tells something";
    EXPECT_EQ(canvas.pageUI->buy_button->Object().Path(), "canvas/login_gob/pageUI/buy_button");
}

// The centre of a widget in a picture of the whole screen, beside what stands there.
TEST_F(ViewTemplateTest, LooksLikeAWindowWithOneGoldButton) {
    auto& page = MakeView<PageUI>(SceneObject::Make("page", root));
    // The page fades in; before its opacity is 1 the colours would be mixed with what is behind
    // it.
    runtime.Run([&] { return Area::Of(page.Object())->Opacity() == 1; });
    const Image shot = Shot();
    // Share is a part of the widget's area: with x 400 and width 200, a share of 0.1 reads the
    // pixel at 420. That is near the edge, away from a caption in the middle.
    const auto at = [&](const Component& widget, Vec2 share) {
        const Rect area = Area::Of(widget.Object())->ScreenRect();
        return shot.At(static_cast<int>(area.x + area.width * share.x),
                       static_cast<int>(area.y + area.height * share.y));
    };
    const Pixel gold = at(*page.buy_button, {0.1f, 0.5f});
    EXPECT_GT(gold.r, 200);
    EXPECT_LT(gold.b, 100);
    const Pixel plain = at(*page.cancel_button, {0.1f, 0.5f});
    EXPECT_GT(plain.b, plain.r + 30);
    const Pixel window = at(*page.Object().Find("window")->Get<Graphic>(), {0.5f, 0.97f});
    EXPECT_GT(window.b, 50);
    // The corner of the screen is outside the window and has to be darker than it.
    EXPECT_LT(shot.At(5, 5).b, 30);
}

struct NewsUI : View {
    void ListFields(FieldList& list) override;
    Widget<Button> close_button, ok_button;
};
FIELDS(NewsUI, close_button, ok_button);

TEST_F(ViewTemplateTest, ATouchBesideAWindowClosesItButAnswersNoQuestion) {
    auto& page = MakeView<PageUI>(SceneObject::Make("page", root));
    int answers = 0, closes = 0;
    const auto answer = [&] { ++answers; };
    // PageUI has a cancel_button but no close_button, so a touch beside it must not be taken for
    // an answer.
    page.cancel_button->clicked.Add(answer);
    runtime.Frame();
    const Vec2 beside = {5, 5};
    Tap(beside);
    EXPECT_EQ(answers, 0);

    auto& news = MakeView<NewsUI>(SceneObject::Make("news", root));
    news.close_button->clicked.Add([&] { ++closes; });
    runtime.Frame();
    const Rect window = Area::Of(*news.Object().Find("window"))->ScreenRect();
    // Just inside the window's corner, where no button is, so it counts neither as beside the
    // window nor as a press.
    Tap(window.Min() + Vec2{4, 4});
    EXPECT_EQ(closes, 0);
    WaitForNextTap();
    Tap(beside);
    EXPECT_EQ(closes, 1);
}

TEST(WordsOfName, AreSplitAtCapitalsAndSigns) {
    using testing::ElementsAre;
    EXPECT_THAT(WordsOfName("serverListUI"), ElementsAre("server", "list", "ui"));
    // Digits end a word and are dropped.
    EXPECT_THAT(WordsOfName("start_game_button2"), ElementsAre("start", "game", "button"));
    // In a run of capitals the last one begins the next word if a small letter follows: GVE and
    // Main, not GVEM and ain.
    EXPECT_THAT(WordsOfName("GVEMainUI"), ElementsAre("gve", "main", "ui"));
}

}  // namespace

}  // namespace engine
