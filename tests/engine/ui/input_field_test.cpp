#include "engine/ui/input_field.h"

#include <gmock/gmock.h>

#include "engine/ui/look.h"
#include "tests/engine/ui/ui_test.h"

namespace engine {
namespace {

using testing::ElementsAre;

class InputFieldTest : public UiTest {
  protected:
    void SetUp() override {
        field.changed.Add([this](const std::string& value) { story.push_back(value); });
        field.ended.Add([this](const std::string& value) { story.push_back("end " + value); });
    }

    void TearDown() override { field.Unfocus(); }  // while there is a story to tell it to

    void Type(const std::string& text) {
        display.Feed({.text = text});
        runtime.Frame();
    }
    void Press(Key key, bool shift = false, bool control = false) {
        display.Feed({.keys = {{.key = key, .shift = shift, .control = control}}});
        runtime.Frame();
    }
    void Control(char key) { Press(Key{static_cast<uint32_t>(key)}, false, true); }
    std::vector<std::string> Take() { return std::exchange(story, {}); }

    InputField& field = Put<InputField>(root, "field", {100, 100, 300, 44}, "name");
    std::vector<std::string> story;
};

TEST_F(InputFieldTest, TakesWhatIsTypedWhileItHasTheFocus) {
    Type("nobody");
    Tap({200, 120});
    EXPECT_TRUE(field.Focused());
    Type("守护者");
    Press(Key::Left);
    Press(Key::Backspace);
    Type("!\n");
    EXPECT_THAT(Take(), ElementsAre("守护者", "守者", "守!者"));
    Press(Key::Enter);
    Type("nobody");
    EXPECT_THAT(Take(), ElementsAre("end 守!者"));

    Tap({200, 120});
    Tap({800, 500});
    EXPECT_FALSE(field.Focused());
    field.SetValue("守!者");
    EXPECT_THAT(Take(), ElementsAre("end 守!者"));
}

TEST_F(InputFieldTest, SelectsCutsAndPastes) {
    field.SetValueSilently("一二三四五");
    // Characters are 16 wide, from 114 on.
    Hold({114 + 16, 120});
    Hold({114 + 48, 120});
    Hover({114 + 48, 120});
    Control('x');
    EXPECT_EQ(field.Value(), "一四五");
    Press(Key::End);
    Control('v');
    EXPECT_EQ(field.Value(), "一四五二三");
    Press(Key::Left, true);
    Press(Key::Left, true);
    Type("x");
    EXPECT_EQ(field.Value(), "一四五x");
    Control('a');
    Press(Key::Delete);
    EXPECT_EQ(field.Value(), "");
}

// A dialog that opens with its field ready to be typed in.
TEST_F(InputFieldTest, ADoubleTapOnWhatHasOpenedItLeavesItTheFocus) {
    auto& rename = Put<Button>(root, "rename", {600, 100, 100, 44}, "rename");
    rename.clicked.Add([&] {
        Put<look::Panel>(root, "dialog", {500, 50, 300, 300});
        field.Focus();
    });
    Tap({650, 120});
    Tap({650, 120});
    EXPECT_TRUE(field.Focused());
    WaitForNextTap();
    Tap({650, 120});
    EXPECT_FALSE(field.Focused());
}

TEST_F(InputFieldTest, KeepsToItsContent) {
    Tap({200, 120});
    field.SetLimit(3);
    Type("a😀bc");
    EXPECT_EQ(field.Value(), "a😀") << "the picture counts twice";
    field.SetLimit(0);
    field.SetContent(InputField::Content::Integer);
    field.SetValue("");
    Type("-1a2-3");
    EXPECT_EQ(field.Value(), "-123");

    field.SetContent(InputField::Content::Digits);
    field.SetValue("");
    Type("-138 0013-8000");
    EXPECT_EQ(field.Value(), "13800138000");

    field.SetContent(InputField::Content::Password);
    Type("密码");
    EXPECT_EQ(field.Value(), "13800138000密码");
    Screen().SetClipboardText("before");
    Control('a');
    Control('c');
    EXPECT_EQ(Screen().ClipboardText(), "before") << "no password leaves the field";
}

TEST_F(InputFieldTest, KnowsWords) {
    field.SetValueSilently("守护 ab cd");
    Tap({114 + 8, 120});
    Tap({114 + 8, 120});
    Type("塔");
    EXPECT_EQ(field.Value(), "塔 ab cd");
    Press(Key::Right, false, true);
    Press(Key::Right, true, true);
    Type("x");
    EXPECT_EQ(field.Value(), "塔 abx");
    Press(Key::Left, false, true);
    Type("y");
    EXPECT_EQ(field.Value(), "塔 yabx");
}

// Were each of them measured from the beginning, this would take hours.
TEST_F(InputFieldTest, ShowsALongTextAtOnce) {
    constexpr size_t length = 300'000;
    for (const InputField::Content content : {InputField::Content::Any, InputField::Content::Password}) {
        field.SetContent(content);
        field.SetValue("");
        Tap({200, 120});
        Screen().SetClipboardText(std::string(length, 'x'));
        Control('v');
        ASSERT_EQ(field.Value().size(), length);
        Press(Key::Backspace);
        Press(Key::Home);
        Press(Key::Delete);
        // Of the first part, which is seen again.
        Tap({150, 120});
        Type("y");
        EXPECT_LT(field.Value().find('y'), 10u);
        EXPECT_EQ(field.Value().size(), length - 1);
    }
}

TEST_F(InputFieldTest, ShowsWhatIsBeingComposed) {
    const auto brightness = [&] {
        const Image image = Screen().Capture();
        int sum = 0;
        for (int x = 114; x < 300; ++x) sum += image.At(x, 122).r > 150;
        return sum;
    };
    Tap({200, 120});
    Type("a");
    const int before = brightness();
    display.Feed({.composing = "shouhuzhe"});
    runtime.Frame();
    EXPECT_GT(brightness(), before + 5);
    EXPECT_EQ(field.Value(), "a");
    display.Feed({.keys = {{.key = Key::Backspace}}, .composing = "shouhuzh"});
    runtime.Frame();
    display.Feed({.keys = {{.key = Key::Enter}}, .text = "守护者"});
    runtime.Frame();
    EXPECT_TRUE(field.Focused()) << "these keys were the input method's";
    EXPECT_EQ(field.Value(), "a守护者");
    // Longer than the field: the caret stays in it.
    for (int i = 0; i < 10; ++i) Type("守护者");
    EXPECT_GT(brightness(), 20);
    Press(Key::Backspace);
    EXPECT_EQ(field.Value().size(), 1u + 11 * 9 - 3);
    Control('a');
    display.Feed({.composing = "s"});
    runtime.Frame();
    EXPECT_EQ(field.Value(), "") << "it takes the place of what was selected";
    display.Feed({.composing = "ni hao"});
    runtime.Frame();
    Tap({800, 500});
    EXPECT_EQ(field.Value(), "nihao") << "who sends it before it is a word loses nothing";
}

}  // namespace
}  // namespace engine
