#include "engine/render/display.h"

#include <SDL.h>

#include "engine/core/log.h"
#include "engine/render/window_state.h"
#include "engine/render/world/world_picture.h"
#include "engine/scene/runtime.h"
#include "tests/engine/render/picture_of.h"

namespace engine {
namespace {

PaintList Filled(const Color& color) {
    PaintList list;
    list.Box({0, 0, picture_size, picture_size}, color);
    return list;
}

TEST(Display, DrawsOverlaysInTheirOrder) {
    Runtime runtime;
    Display display(TestHost(), runtime);
    const PaintList reds = Filled(red);
    const PaintList greens = Filled(green);
    const Display::Drawing upper = [&](Painter& painter) { painter.Draw(greens, {.clip = {0, 0, 64, 128}}); };
    display.AddOverlay(5, upper);
    display.AddOverlay(1, [&](Painter& painter) { painter.Draw(reds); });
    display.AddOverlay(7, [](Painter&) { throw Error(ErrorKind::Format, "a broken overlay"); });
    const LogCapture log;
    runtime.Frame();
    EXPECT_EQ(log.Count(LogLevel::Error, "a broken overlay"), 1);
    Image image = TestHost().Capture();
    EXPECT_THAT(image.At(32, 64), Near(green));
    EXPECT_THAT(image.At(96, 64), Near(red));

    display.RemoveOverlay(upper);
    runtime.Frame();
    EXPECT_THAT(TestHost().Capture().At(32, 64), Near(red));
}

TEST(Display, HandsOutInputFrameByFrame) {
    Runtime runtime;
    Display display(TestHost(), runtime);
    display.Feed({.pointer = {3, 4}, .pressed = true});
    bool seen = false;
    const Callback<void()> look = [&] { seen = display.CurrentInput().pressed; };
    runtime.Plug(Phase::Pointer, look);
    runtime.Frame();
    EXPECT_TRUE(seen);
    runtime.Frame();
    EXPECT_FALSE(seen);
    EXPECT_FALSE(runtime.QuitAsked());
    display.Feed({.close_asked = true});
    runtime.Frame();
    EXPECT_TRUE(runtime.QuitAsked());
}

// A window that nobody sees, with events as the system would send them.
class WindowTest : public testing::Test {
  protected:
    void SetUp() override {
        setenv("SDL_VIDEODRIVER", "offscreen", 1);
        window_ = Host::OpenWindow("test", 200, 100);
        window_->TakeInput();
    }

    static void Push(SDL_EventType type, const std::function<void(SDL_Event&)>& fill) {
        SDL_Event event = {};
        event.type = type;
        fill(event);
        SDL_PushEvent(&event);
    }
    static void Button(SDL_EventType type, int x, int y) {
        Push(type, [&](SDL_Event& event) {
            event.button.button = SDL_BUTTON_LEFT;
            event.button.x = x;
            event.button.y = y;
        });
    }

    std::unique_ptr<Host> window_;
};

TEST_F(WindowTest, TellsOfPointerAndTouches) {
    Button(SDL_MOUSEBUTTONDOWN, 10, 20);
    Push(SDL_MOUSEMOTION, [](SDL_Event& event) { event.motion.x = 30, event.motion.y = 40; });
    Input input = window_->TakeInput();
    EXPECT_TRUE(input.pressed && input.held && !input.released);
    EXPECT_EQ(input.pointer, (Vec2{10, 80})) << "y grows upwards";
    ASSERT_EQ(input.touches.size(), 1u);
    EXPECT_EQ(input.touches[0].phase, Touch::Phase::Began);

    input = window_->TakeInput();
    EXPECT_TRUE(!input.pressed && input.held && !input.released);
    EXPECT_EQ(input.pointer, (Vec2{30, 60})) << "the press stays where it was made";
    EXPECT_EQ(input.touches[0].phase, Touch::Phase::Moved);

    Button(SDL_MOUSEBUTTONUP, 30, 40);
    Push(SDL_MOUSEWHEEL, [](SDL_Event& event) { event.wheel.preciseY = -1; });
    Push(SDL_FINGERDOWN, [](SDL_Event& event) { event.tfinger.fingerId = 7, event.tfinger.x = 0.5f; });
    input = window_->TakeInput();
    EXPECT_TRUE(!input.pressed && !input.held && input.released);
    EXPECT_EQ(input.wheel, (Vec2{0, -1}));
    ASSERT_EQ(input.touches.size(), 2u);
    EXPECT_EQ(input.touches[0].phase, Touch::Phase::Ended);
    EXPECT_EQ(input.touches[1].position, (Vec2{100, 100}));

    input = window_->TakeInput();
    EXPECT_EQ(input.touches.size(), 1u);
    EXPECT_FALSE(input.released);
}

TEST_F(WindowTest, TellsOfKeysTextAndClosing) {
    const auto press = [](SDL_Keycode key, uint16_t held) {
        Push(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym.sym = key, event.key.keysym.mod = held; });
    };
    press(SDLK_LEFT, KMOD_LSHIFT);
    press(SDLK_v, KMOD_RCTRL);
    press(SDLK_F5, 0);
    press(SDLK_KP_ENTER, 0);
    Push(SDL_TEXTINPUT, [](SDL_Event& event) { std::strcpy(event.text.text, "守"); });
    Push(SDL_TEXTINPUT, [](SDL_Event& event) { std::strcpy(event.text.text, "护"); });
    Push(SDL_QUIT, [](SDL_Event&) {});
    Input input = window_->TakeInput();
    ASSERT_EQ(input.keys.size(), 3u);
    EXPECT_TRUE(input.keys[0].key == Key::Left && input.keys[0].shift && !input.keys[0].control);
    EXPECT_TRUE(input.keys[1].key == Key{'v'} && input.keys[1].control);
    EXPECT_EQ(input.keys[2].key, Key::Enter);
    EXPECT_EQ(input.text, "") << "Enter may have led to another field";
    input = window_->TakeInput();
    EXPECT_EQ(input.text, "守护");
    EXPECT_TRUE(input.close_asked);
    EXPECT_EQ(window_->TakeInput().text, "");
}

TEST_F(WindowTest, KeepsKeysThatFollowATextForTheNextFrame) {
    const auto press = [](SDL_Keycode key) {
        Push(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym.sym = key; });
    };
    const auto type = [](const char* text) {
        Push(SDL_TEXTINPUT, [&](SDL_Event& event) { std::strcpy(event.text.text, text); });
    };
    press(SDLK_a), type("a");
    press(SDLK_b), type("b");
    press(SDLK_BACKSPACE);
    press(SDLK_c), type("c");
    Input input = window_->TakeInput();
    EXPECT_EQ(input.text, "ab");
    EXPECT_EQ(input.keys.size(), 2u);
    input = window_->TakeInput();
    ASSERT_EQ(input.keys.size(), 2u);
    EXPECT_EQ(input.keys[0].key, Key::Backspace);
    EXPECT_EQ(input.text, "c");
}

// The input method tells the word only after the keys that have come in the same frame.
TEST_F(WindowTest, ADigitBehindAWordStaysBehindIt) {
    const auto compose = [](const char* text) {
        Push(SDL_TEXTEDITING, [&](SDL_Event& event) { std::strcpy(event.edit.text, text); });
    };
    const auto type = [](const char* text, SDL_Keycode key) {
        if (key != 0) Push(SDL_KEYDOWN, [&](SDL_Event& event) { event.key.keysym.sym = key; });
        Push(SDL_TEXTINPUT, [&](SDL_Event& event) { std::strcpy(event.text.text, text); });
    };
    compose("zhen dong");
    EXPECT_EQ(window_->TakeInput().composing, "zhen dong");
    type("1", SDLK_1);
    type("2", SDLK_2);
    type("振动", 0);
    compose("");
    type("3", SDLK_3);
    const Input input = window_->TakeInput();
    EXPECT_EQ(input.text, "振动123");
    EXPECT_EQ(input.composing, "");

    compose("zhen");
    type("4", SDLK_4);
    EXPECT_EQ(window_->TakeInput().text, "4") << "the word was given up";
}

TEST_F(WindowTest, TellsAllThatIsBeingComposed) {
    const std::string long_one = "jin wan yi qi da ta ma wo men qu";
    Push(SDL_TEXTEDITING_EXT, [&](SDL_Event& event) { event.editExt.text = SDL_strdup(long_one.c_str()); });
    EXPECT_EQ(window_->TakeInput().composing, long_one);
}

// Else what is queued for them in each frame would pile up.
TEST_F(WindowTest, DrawsPicturesAlsoWhileItIsMinimized) {
    const auto tell = [](uint8_t news) {
        Push(SDL_WINDOWEVENT, [&](SDL_Event& event) { event.window.event = news; });
    };
    Runtime runtime;
    Display display(*window_, runtime);
    WorldPicture picture(40, 20);
    tell(SDL_WINDOWEVENT_MINIMIZED);
    picture.world.DrawSprite({}, {1, 1}, {});
    display.DrawPicture(picture);
    runtime.Frame();
    EXPECT_TRUE(IsWindowMinimized());
    EXPECT_TRUE(picture.world.Sprites().empty());
    tell(SDL_WINDOWEVENT_RESTORED);
    runtime.Frame();
    EXPECT_FALSE(IsWindowMinimized());
}

TEST_F(WindowTest, ShowsWhatAPainterDraws) {
    window_->BeginFrame();
    Painter painter;
    const PaintList list = Filled(red);
    painter.Begin(window_->Width(), window_->Height());
    painter.Draw(list);
    painter.End();
    window_->Show();
    EXPECT_THAT(window_->Capture().At(50, 50), Near(red));
}

}  // namespace
}  // namespace engine
