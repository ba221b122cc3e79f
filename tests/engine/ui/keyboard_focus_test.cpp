#include "engine/ui/keyboard_focus.h"

#include <utility>

#include "engine/ui/control.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {

namespace {

class KeyboardFocusTest : public UiTest {
  protected:
    void Press(Key key, bool shift = false) {
        display.Feed({.keys = {{.key = key, .shift = shift}}});
        runtime.Frame();
        runtime.Frame();
    }
    std::string Focused() {
        const Control* control = KeyboardFocus::Current().Focused();
        return control ? control->Object().Name() : "";
    }
    Button& AddButton(std::string name, float x, float y) {
        Button& button = Put<Button>(root, name, {x, y, 100, 50}, name);
        button.clicked.Add(engine::Callback<void()>([this, name] { clicks += name; }));
        return button;
    }

    std::string clicks;
};

TEST_F(KeyboardFocusTest, TabFollowsTheLinesAndArrowsTheirDirection) {
    AddButton("d", 300, 100);
    AddButton("a", 100, 600);
    AddButton("c", 100, 100);
    AddButton("b", 300, 600);
    std::string order;
    for (int i = 0; i < 5; ++i) {
        Press(Key::Tab);
        order += Focused();
    }
    EXPECT_EQ(order, "abcda");
    Press(Key::Tab, true);
    EXPECT_EQ(Focused(), "d");
    for (const Key key : {Key::Up, Key::Left, Key::Left, Key::Down}) {
        Press(key);
        order += Focused();
    }
    EXPECT_EQ(order, "abcdabaac");
    Press(Key::Enter);
    Press(Key::Escape);
    Press(Key::Enter);
    EXPECT_EQ(clicks, "c");
    Press(Key::Up);
    EXPECT_EQ(Focused(), "c") << "an arrow finds where the ring was";
}

TEST_F(KeyboardFocusTest, OnlyWhatCouldBeTouchedHasTheRing) {
    Button& first = AddButton("first", 100, 600);
    AddButton("second", 100, 400);
    AddButton("disabled", 100, 500).SetInteractable(false);
    AddButton("covered", 100, 300);
    Put<look::Panel>(root, "window", {80, 280, 200, 100});
    Press(Key::Tab);
    EXPECT_EQ(Focused(), "first");
    first.SetInteractable(false);
    runtime.Frame();
    EXPECT_EQ(Focused(), "");
    Press(Key::Tab);
    EXPECT_EQ(Focused(), "second");
    Press(Key::Tab);
    EXPECT_EQ(Focused(), "second");
    Tap({900, 100});
    EXPECT_EQ(Focused(), "");
}

TEST_F(KeyboardFocusTest, FieldsSlidersAndListsTakeTheirKeys) {
    auto& name = Put<InputField>(root, "name", {100, 600, 200, 50});
    auto& volume = Put<Slider>(root, "volume", {100, 500, 200, 50}, 5.0f, 0.0f, 10.0f);
    auto& season =
        Put<DropDown>(root, "season", {100, 400, 200, 50}, std::vector<std::string>{"a", "b", "c"});
    Press(Key::Tab);
    EXPECT_TRUE(name.Focused());
    display.Feed({.text = "hero"});
    runtime.Frame();
    Press(Key::Left);  // moves in the text
    EXPECT_EQ(Focused(), "name");
    Press(Key::Enter);
    EXPECT_FALSE(name.Focused());
    Press(Key::Enter);
    EXPECT_TRUE(name.Focused());
    Press(Key::Tab);
    EXPECT_FALSE(name.Focused());
    EXPECT_EQ(name.Value(), "hero");

    volume.SetWholeNumbers(true);
    Press(Key::Right);
    Press(Key::Right);
    Press(Key::Left);
    EXPECT_EQ(volume.Value(), 6);

    Press(Key::Tab);
    Press(Key::Enter);
    EXPECT_TRUE(season.IsOpen());
    Press(Key::Down);
    Press(Key::Down);
    Press(Key::Enter);
    EXPECT_EQ(season.Value(), 1);
    EXPECT_FALSE(season.IsOpen());
    Press(Key::Tab);
    EXPECT_EQ(Focused(), "season");
    Press(Key::Enter);
    Press(Key::Escape);
    EXPECT_FALSE(season.IsOpen());
}

TEST_F(KeyboardFocusTest, TellsOfKeysThatNobodyUses) {
    auto& name = Put<InputField>(root, "name", {100, 600, 200, 50});
    AddButton("a", 100, 500);
    std::string unused;
    KeyboardFocus::Current().unused.Add(engine::Callback<void(const KeyPress&)>(
        [&](const KeyPress& press) { unused += static_cast<char>(press.key); }));
    const auto one = static_cast<Key>('1');
    name.Focus();
    for (const Key key : {one, Key::Space}) Press(key);
    EXPECT_EQ(unused, "") << "they are typed";
    name.Unfocus();
    for (const Key key : {one, Key::Space}) Press(key);
    EXPECT_EQ(unused, "1 ");
    Press(Key::Tab);
    Press(Key::Tab);
    Press(Key::Space);
    EXPECT_EQ(unused, "1 ") << "the ring is on a button";
}

TEST_F(KeyboardFocusTest, TabLeadsFromFieldToField) {
    auto& password = Put<InputField>(root, "password", {100, 600, 200, 50});
    AddButton("show", 400, 600);
    auto& again = Put<InputField>(root, "again", {100, 500, 200, 50});
    AddButton("register", 100, 300);
    Press(Key::Tab);
    Press(Key::Tab);
    EXPECT_TRUE(again.Focused());
    Press(Key::Tab, true);
    EXPECT_TRUE(password.Focused());
    display.Feed({.keys = {{.key = Key::Tab}}});
    runtime.Frame();
    EXPECT_TRUE(InputField::Typing()) << "what is typed before the next frame would be lost";
    runtime.Frame();
    EXPECT_TRUE(again.Focused());
    Press(Key::Tab);
    EXPECT_EQ(Focused(), "register");
    EXPECT_FALSE(InputField::Typing());
}

TEST_F(KeyboardFocusTest, EnterAndEscapeAnswerWhatHasOpened) {
    auto& name = Put<InputField>(root, "name", {100, 600, 200, 50});
    auto& password = Put<InputField>(root, "password", {100, 500, 200, 50});
    AddButton("gold ", 100, 300).SetStyle(Button::Style::Main);
    AddButton("close ", 300, 300).SetCloses(true);
    Press(Key::Enter);
    Press(Key::Escape);
    EXPECT_EQ(clicks, "") << "this screen is always there";
    root.Add<AnsweredByKeys>();

    Tap({150, 620});
    display.Feed({.keys = {{.key = Key::Enter}}});
    runtime.Frame();
    EXPECT_TRUE(InputField::Typing()) << "what is typed before the next frame would be lost";
    runtime.Frame();
    EXPECT_FALSE(name.Focused());
    EXPECT_TRUE(password.Focused());
    display.Feed({.composing = "shou"});
    runtime.Frame();
    Press(Key::Enter);
    EXPECT_EQ(clicks, "") << "it was the input method's";
    Press(Key::Enter);
    EXPECT_EQ(clicks, "gold ");
    EXPECT_FALSE(password.Focused());

    // A search has a button of its own.
    password.Object().Add<EnterPresses>().button = AddButton("find ", 700, 300);
    Tap({150, 520});
    for (int search = 0; search < 2; ++search) Press(Key::Enter);
    EXPECT_EQ(std::exchange(clicks, "gold "), "gold find find ");

    display.Feed({.keys = {{.key = Key::Enter, .repeated = true}}});
    runtime.Frame();
    Press(Key::Escape);
    EXPECT_EQ(clicks, "gold close ");
    AddButton("another", 500, 300).SetStyle(Button::Style::Main);
    Press(Key::Enter);
    EXPECT_EQ(clicks, "gold close ") << "nobody knows which";
    // What lies in front gets the keys.
    Put<look::Panel>(root, "window", {0, 0, 1280, 720});
    Press(Key::Escape);
    EXPECT_EQ(clicks, "gold close ");
    // A touch anywhere goes on.
    Put<Button>(root, "cover", {0, 0, 1280, 720}).clicked.Add(Callback<void()>([this] { clicks += "on "; }));
    Press(Key::Enter);
    Press(Key::Escape);
    EXPECT_EQ(clicks, "gold close on on ");
}

TEST_F(KeyboardFocusTest, EscapeClosesThePanelInFront) {
    for (const auto& [name, x] : {std::pair{"behind", 100.0f}, {"in front", 600.0f}}) {
        SceneObject& panel = Put<look::Panel>(root, name, {x, 100, 400, 500}).Object();
        panel.Add<AnsweredByKeys>();
        Button& close = AddButton(name, 10, 400);
        close.SetCloses(true);
        close.Object().SetParent(&panel);
    }
    Press(Key::Escape);
    EXPECT_EQ(clicks, "in front");
}

TEST_F(KeyboardFocusTest, EscapeLeavesAPageBeforeTheScreenAroundIt) {
    root.Add<AnsweredByKeys>();
    SceneObject& page = Put<look::Panel>(root, "page", {0, 100, 400, 500}).Object();
    page.Add<AnsweredByKeys>();
    Button& back = AddButton("back", 10, 400);
    back.SetCloses(true);
    back.Object().SetParent(&page);
    AddButton("leave", 600, 600).SetCloses(true);  // in front of the page
    Press(Key::Escape);
    EXPECT_EQ(clicks, "back");
    // All around a list, and below it.
    auto& around = Put<Button>(page, "around", {0, 0, 400, 500}, "", Button::Style::Unseen);
    around.SetCloses(true);
    around.clicked.Add(Callback<void()>([this] { clicks += " around"; }));
    Put<look::Panel>(page, "list", {100, 200, 200, 100});
    Press(Key::Escape);
    EXPECT_EQ(clicks, "back around");
}

TEST_F(KeyboardFocusTest, TheRingIsGoldAndStandsAround) {
    AddButton("a", 600, 300);
    const Image before = Shot();
    Press(Key::Tab);
    const Image after = Shot();
    EXPECT_EQ(before.At(597, 325), Pixel());
    const Pixel ring = after.At(597, 325);
    EXPECT_GT(ring.r, 200);
    EXPECT_LT(ring.b, 120);
}

}  // namespace

}  // namespace engine
