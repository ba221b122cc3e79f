#include "engine/ui/control.h"

#include <gmock/gmock.h>

#include "engine/ui/drop_down.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

class ControlTest : public UiTest {};

struct Counter {
    void Count() { ++count; }
    int count = 0;
};

TEST_F(ControlTest, ButtonsCallTheirHandlersByIdentity) {
    Counter screen;
    Button& button = Put<Button>(root, "button", {100, 100, 200, 50}, "OK");
    Put<Text>(button.Object(), "label", {0, 0, 200, 50}, "a label does not keep the click");
    button.clicked.Add(Bind<&Counter::Count>(&screen));
    Tap({200, 125});
    EXPECT_EQ(screen.count, 1);

    button.SetInteractable(false);
    Counter behind;
    Put<Button>(root, "behind", {100, 100, 200, 50}).clicked.Add(Bind<&Counter::Count>(&behind));
    button.Object().MoveToFront();
    Tap({200, 125});
    EXPECT_EQ(screen.count, 1);
    EXPECT_EQ(behind.count, 0) << "the press was swallowed";

    button.SetInteractable(true);
    button.clicked.Remove(Bind<&Counter::Count>(&screen));
    Tap({200, 125});
    EXPECT_EQ(screen.count, 1);

    // One that hides and destroys its own screen.
    button.clicked.Add([&] { button.Object().SetActive(false), button.Object().DestroyNow(); });
    button.clicked.Add(Bind<&Counter::Count>(&screen));
    Tap({200, 125});
    EXPECT_EQ(screen.count, 2);
    WaitForNextTap();
    Tap({200, 125});
    EXPECT_EQ(behind.count, 1);
}

TEST_F(ControlTest, PressedButtonsSink) {
    Put<Button>(root, "button", {100, 100, 200, 50}, "", Button::Style::Main);
    const auto is_gold = [](const Pixel& pixel) { return pixel.r > 190 && pixel.b < 120; };
    Hover({600, 600});
    Image image = Shot();
    EXPECT_TRUE(is_gold(image.At(200, 148)));
    EXPECT_TRUE(image.At(200, 98).r > 100) << "its lower edge";
    Hold({200, 125});
    image = Screen().Capture();
    EXPECT_FALSE(is_gold(image.At(200, 148)));
    EXPECT_TRUE(is_gold(image.At(200, 99)));
    Hold({600, 600});
    EXPECT_TRUE(is_gold(Screen().Capture().At(200, 148))) << "comes up when the finger leaves it";
}

TEST_F(ControlTest, TogglesTellOfRealChangesOnly) {
    Toggle& boy = Put<Toggle>(root, "boy", {100, 100, 44, 44}, true);
    Toggle& girl = Put<Toggle>(root, "girl", {200, 100, 44, 44});
    std::vector<std::string> story;
    boy.changed.Add([&](bool on) { story.push_back(on ? "boy" : "no boy"), girl.SetOn(!on); });
    girl.changed.Add([&](bool on) { story.push_back(on ? "girl" : "no girl"), boy.SetOn(!on); });
    Tap({222, 122});
    EXPECT_THAT(story, testing::ElementsAre("girl", "no boy"));
    EXPECT_TRUE(girl.On() && !boy.On());
    boy.SetOn(false);
    boy.SetOnSilently(true);
    EXPECT_EQ(story.size(), 2u);
    girl.SetInteractable(false);
    Tap({222, 122});
    EXPECT_TRUE(girl.On());
}

TEST_F(ControlTest, SlidersFollowTheFinger) {
    Slider& slider = Put<Slider>(root, "slider", {100, 100, 222, 44}, 0, 0, 10);
    std::vector<float> story;
    slider.changed.Add([&](float value) { story.push_back(value), slider.SetValue(value); });
    slider.SetWholeNumbers(true);
    Hold({111 + 100, 120});
    Hold({111 + 104, 120});
    Hold({900, 500});
    Hover({900, 500});
    Hover({111, 120});
    EXPECT_THAT(story, testing::ElementsAre(5, 10));
    slider.SetRange(0, 4);
    slider.SetValueSilently(3);
    EXPECT_THAT(story, testing::ElementsAre(5, 10, 4));
    EXPECT_EQ(slider.Value(), 3);
}

TEST_F(ControlTest, WhoPullsTheListBeginsOnASliderWithoutSettingIt) {
    ScrollView& view = Put<ScrollView>(root, "view", {100, 100, 300, 100});
    SceneObject& content = SceneObject::Make("content", view.Object());
    content.Add<Area>(AreaLayout{.size = {300, 400}});
    Slider& slider = AddWidget<Slider>(content, "slider", AreaLayout::Fill(), 1.0f);
    runtime.Frame();
    for (int y = 120; y < 180; y += 20) Hold({200, static_cast<float>(y)});
    Hover({200, 180});
    EXPECT_EQ(slider.Value(), 1);
    EXPECT_GT(view.Offset().y, 0);
}

TEST_F(ControlTest, DropDownsOpenInFrontOfTheCanvas) {
    SceneObject& frame = SceneObject::Make("frame", root);
    frame.Add<Area>(AreaLayout{.size = {300, 60}}).SetClips(true);  // around 640, 360
    DropDown& choice = AddWidget<DropDown>(frame, "choice", AreaLayout::Fill(),
                                           std::vector<std::string>{"one", "two", "three"});
    int told = 0;
    choice.changed.Add([&](int) { ++told; });
    Tap({640, 360});
    ASSERT_TRUE(choice.IsOpen());
    Tap({640, 326 - 6 - 44 - 22});
    EXPECT_EQ(choice.Caption(), "two");
    EXPECT_FALSE(choice.IsOpen());
    EXPECT_EQ(told, 1);
    Tap({640, 360});
    Tap({100, 100});
    EXPECT_FALSE(choice.IsOpen());
    choice.SetValueSilently(2);
    choice.SetOptions({"only"});
    choice.SetValue(7);
    EXPECT_EQ(choice.Value(), 0);
    EXPECT_EQ(told, 1);
}

TEST_F(ControlTest, TextsKnowTheirRoom) {
    Text& text = Put<Text>(root, "text", {100, 100, 80, 30}, "守护者，你在本赛季");
    EXPECT_EQ(text.FittingBytes(), 15u) << "five characters of 16 points";
    EXPECT_EQ(text.PreferredWidth(), 9 * 16);
    text.SetValue("<color=#ff0000>守护者</color>");
    EXPECT_EQ(text.PreferredWidth(), 3 * 16);
    Area::Of(text.Object())->SetFit(Area::Fit::Width);
    canvas.LayOut();
    EXPECT_EQ(Area::Of(text.Object())->Size().x, 3 * 16);
    const Image image = Shot();
    int reds = 0;
    for (int y = 100; y < 130; ++y) {
        for (int x = 100; x < 200; ++x) reds += image.At(x, y).r > 200 && image.At(x, y).g < 150;
    }
    EXPECT_GT(reds, 50);
}

TEST_F(ControlTest, CallsOnAbsentWidgetsDoNothing) {
    Widget<Text> text;
    Widget<Toggle> toggle;
    Widget<SceneObject> mark;
    text->SetValue("nobody sees this");
    EXPECT_EQ(text->Value(), "");
    toggle->changed.Add([](bool) { FAIL(); });
    toggle->SetOn(true);
    EXPECT_FALSE(toggle->On());
    mark.SetActive(true);
    EXPECT_FALSE(mark.Active());

    toggle = Put<Toggle>(root, "toggle", {100, 100, 44, 44});
    toggle->SetOn(true);
    EXPECT_TRUE(toggle->On());
    toggle.SetActive(false);
    EXPECT_FALSE(toggle->Object().Active());
    toggle->Object().DestroyNow();
    EXPECT_FALSE(toggle);
    EXPECT_FALSE(toggle->On());
}

// A cell as screens have them: its fields name parts of the template.
class Cell : public Component {
  public:
    Widget<Text> title;
    Widget<Button> open;

    void OnCopied(const CopyMap& map) override {
        map.Follow(title);
        map.Follow(open);
    }
};

TEST_F(ControlTest, CopiesOfATemplateAreWidgetsOfTheirOwn) {
    Cell& cell = Put<Cell>(root, "cell", {100, 100, 200, 50});
    cell.open = Put<Button>(cell.Object(), "open", {0, 0, 200, 50});
    cell.title = Put<Text>(cell.Object(), "title", {0, 0, 200, 50}, "template");
    int clicks = 0;
    cell.open->clicked.Add([&] { ++clicks; });
    Hold({150, 120});  // copied while it's pressed
    Cell& copy = *SceneObject::Copy(cell.Object(), &root).Get<Cell>();
    EXPECT_EQ(Area::Of(copy.open->Object())->Shift(), Vec2()) << "not pressed itself";
    copy.title->SetValue("copy");
    Area::Of(copy.Object())->SetPosition({800, 125});
    int copy_clicks = 0;
    copy.open->clicked.Add([&] { ++copy_clicks; });
    Hover({600, 600});
    EXPECT_EQ(cell.title->Value(), "template");
    Tap({800, 120});
    EXPECT_EQ(copy_clicks, 1);
    EXPECT_EQ(clicks, 0);
}

}  // namespace
}  // namespace engine
