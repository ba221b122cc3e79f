#include <SDL.h>
#include <algorithm>
#include <cstdlib>
#include <deque>
#include <utility>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/gl.h"
#include "engine/render/host.h"
#include "engine/render/window_state.h"

namespace engine {

namespace {

bool is_open = false, is_minimized = false;

[[noreturn]] void FailWindow(std::string_view step) {
    Throw(ErrorKind::NotSupported, Concat(step, ": ", SDL_GetError()));
}

// When the display goes away, Xlib would end the program in the middle of a frame as if it were finished:
// that waits for the threads of a battle, which nobody stops any more.
void EndWithDisplay() {
    using Handler = int (*)(void* display);
    using Setter = Handler (*)(Handler);
    if (SDL_GetCurrentVideoDriver() != std::string_view("x11")) return;
    void* const xlib = SDL_LoadObject("libX11.so.6");
    const auto set = xlib ? reinterpret_cast<Setter>(SDL_LoadFunction(xlib, "XSetIOErrorHandler")) : nullptr;
    if (!set) return;
    set([](void*) -> int {
        LogError("The display has gone");
        std::_Exit(EXIT_FAILURE);
    });
}

// For the whole run: drivers leave things behind when they are unloaded. From now on Ctrl+C closes the window
// instead of killing the process.
bool StartVideo() {
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");  // else only the end of a long word is told
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) return false;
    // SDL would rather open a window that nobody sees than none.
    if (SDL_GetCurrentVideoDriver() == std::string_view("offscreen") && !std::getenv("SDL_VIDEODRIVER")) {
        return SDL_SetError("there is none; --headless does without") == 0;
    }
    EndWithDisplay();
    return SDL_GL_LoadLibrary(nullptr) == 0;
}

Key KeyOf(SDL_Keycode code) {
    static constexpr std::pair<SDL_Keycode, Key> others[] = {
        {SDLK_KP_ENTER, Key::Enter}, {SDLK_LEFT, Key::Left},     {SDLK_RIGHT, Key::Right},
        {SDLK_UP, Key::Up},          {SDLK_DOWN, Key::Down},     {SDLK_HOME, Key::Home},
        {SDLK_END, Key::End},        {SDLK_PAGEUP, Key::PageUp}, {SDLK_PAGEDOWN, Key::PageDown},
    };
    for (const auto& [theirs, ours] : others) {
        if (theirs == code) return ours;
    }
    // The rest are characters, for which both use the same numbers.
    return code > 0 && code < 128 ? static_cast<Key>(code) : Key::None;
}

class WindowHost final : public Host {
  public:
    WindowHost(const std::string& title, int width, int height) {
        static const bool started = StartVideo();
        if (!started) FailWindow("opening the display");
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 4);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 3);
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
        SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
        window_ =
            SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, width, height,
                             SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI);
        if (window_) context_ = SDL_GL_CreateContext(window_);
        if (!context_) {
            const std::string problem = SDL_GetError();
            Close();
            Throw(ErrorKind::NotSupported, Concat("opening a window: ", problem));
        }
        is_open = true;
        SDL_GL_SetSwapInterval(0);  // the runtime sets the pace
        SDL_StopTextInput();
        FollowWindow();
    }
    ~WindowHost() override { Close(); }

    Input TakeInput() override {
        input_.pressed = input_.released = input_.uncovered = false;
        input_.wheel = {};
        input_.keys.clear();
        input_.text.clear();
        std::erase_if(input_.touches, [](const Touch& touch) { return touch.phase == Touch::Phase::Ended; });
        for (Touch& touch : input_.touches) touch.phase = Touch::Phase::Held;
        for (Collect(); !events_.empty() && !IsForNextFrame(events_.front()); events_.pop_front())
            Take(events_.front());
        return input_;
    }

    void Show() override {
        glBindFramebuffer(GL_READ_FRAMEBUFFER, PictureFramebuffer());
        glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
        glBlitFramebuffer(0, 0, Width(), Height(), 0, 0, Width(), Height(), GL_COLOR_BUFFER_BIT, GL_NEAREST);
        SDL_GL_SwapWindow(window_);
    }

    void StartTyping(const Rect& place) override {
        const float scale = PixelsPerPoint();
        const SDL_Rect area = {
            static_cast<int>(place.x / scale),
            static_cast<int>((static_cast<float>(Height()) - place.Max().y) / scale),
            static_cast<int>(place.width / scale),
            static_cast<int>(place.height / scale),
        };
        SDL_SetTextInputRect(&area);
        SDL_StartTextInput();
    }
    void StopTyping() override {
        SDL_StopTextInput();
        input_.composing.clear();
        is_composing_ = false;
    }

    std::string ClipboardText() const override {
        char* text = SDL_GetClipboardText();
        std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    }
    void SetClipboardText(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

  private:
    void UseContext() override {
        if (SDL_GL_GetCurrentContext() != context_) SDL_GL_MakeCurrent(window_, context_);
    }

    void Close() {
        is_open = false;
        DropPicture();
        if (context_) SDL_GL_DeleteContext(context_);
        if (window_) SDL_DestroyWindow(window_);
    }

    // Or no longer.
    void FillScreen() {
        const bool fills_it = (SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN_DESKTOP) != 0;
        SDL_SetWindowFullscreen(window_, fills_it ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
    }

    void FollowWindow() {
        int width = 0;
        int height = 0;
        SDL_GL_GetDrawableSize(window_, &width, &height);
        Resize(std::max(width, 1), std::max(height, 1));
    }
    // Windows are measured in points, which can be larger than pixels.
    float PixelsPerPoint() const {
        int width = 0;
        SDL_GetWindowSize(window_, &width, nullptr);
        return width > 0 ? static_cast<float>(Width()) / static_cast<float>(width) : 1;
    }
    Vec2 FromPoints(int x, int y) const {
        const float scale = PixelsPerPoint();
        return {static_cast<float>(x) * scale, static_cast<float>(Height()) - static_cast<float>(y) * scale};
    }

    // An input method takes all keys while it composes, but its word comes only after those that were pressed
    // behind it in the same frame: it goes back before them.
    void Collect() {
        SDL_PumpEvents();
        size_t behind_word = 0;  // 1 + the place of the first of these keys
        bool was_key = false;
        SDL_Event event;
        while (SDL_PeepEvents(&event, 1, SDL_GETEVENT, SDL_FIRSTEVENT, SDL_LASTEVENT) > 0) {
            events_.push_back(event);
            const bool is_key = event.type == SDL_KEYDOWN;
            if (is_key && is_composing_ && behind_word == 0) behind_word = events_.size();
            if (event.type == SDL_TEXTEDITING) is_composing_ = event.edit.text[0] != 0;
            if (event.type == SDL_TEXTEDITING_EXT) is_composing_ = event.editExt.text && *event.editExt.text;
            if (event.type == SDL_TEXTINPUT && !was_key) {
                if (behind_word != 0)
                    std::rotate(events_.begin() + static_cast<ptrdiff_t>(behind_word) - 1, events_.end() - 1,
                                events_.end());
                behind_word = 0;
                is_composing_ = false;
            }
            was_key = is_key;
        }
    }

    // A frame knows one place of the pointer, and its keys and presses come before its text. However long it
    // takes, a press stays where it was made and a release where it was let go, Enter sends the whole line,
    // and what is typed behind Tab stands in the next field.
    bool IsForNextFrame(const SDL_Event& event) const {
        const auto leads_on = [](const KeyPress& press) {
            return !press.repeated && (press.key == Key::Enter || press.key == Key::Tab);
        };
        const SDL_Keysym& key = event.key.keysym;
        switch (event.type) {
            case SDL_MOUSEMOTION:
                return input_.pressed || input_.released;
            case SDL_MOUSEBUTTONDOWN:
                return input_.pressed || !input_.text.empty();
            case SDL_KEYDOWN:
                if (std::ranges::any_of(input_.keys, leads_on)) return true;
                return !input_.text.empty() &&
                       ((key.mod & KMOD_CTRL) != 0 || key.sym < SDLK_SPACE || key.sym >= SDLK_DELETE);
            case SDL_TEXTINPUT:
                return std::ranges::any_of(input_.keys, leads_on);
            default:
                return false;
        }
    }

    void Take(const SDL_Event& event) {
        switch (event.type) {
            case SDL_QUIT:
                input_.close_asked = true;
                break;
            case SDL_WINDOWEVENT:
                if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) FollowWindow();
                if (event.window.event == SDL_WINDOWEVENT_EXPOSED) input_.uncovered = true;
                if (event.window.event == SDL_WINDOWEVENT_MINIMIZED) is_minimized = true;
                if (event.window.event == SDL_WINDOWEVENT_RESTORED) is_minimized = false;
                break;
            // The first finger arrives here too, as a mouse.
            case SDL_MOUSEMOTION:
                input_.pointer = FromPoints(event.motion.x, event.motion.y);
                if (event.motion.which != SDL_TOUCH_MOUSEID && input_.held) {
                    Change(Touch::mouse, Touch::Phase::Moved, input_.pointer);
                }
                break;
            case SDL_MOUSEBUTTONDOWN:
            case SDL_MOUSEBUTTONUP:
                if (event.button.button != SDL_BUTTON_LEFT) break;
                input_.pointer = FromPoints(event.button.x, event.button.y);
                input_.held = event.type == SDL_MOUSEBUTTONDOWN;
                (input_.held ? input_.pressed : input_.released) = true;
                if (event.button.which != SDL_TOUCH_MOUSEID) {
                    Change(Touch::mouse, input_.held ? Touch::Phase::Began : Touch::Phase::Ended,
                           input_.pointer);
                }
                break;
            case SDL_MOUSEWHEEL:
                input_.wheel += {event.wheel.preciseX, event.wheel.preciseY};
                break;
            case SDL_FINGERDOWN:
                Change(event.tfinger.fingerId, Touch::Phase::Began, FingerPosition(event.tfinger));
                break;
            case SDL_FINGERMOTION:
                Change(event.tfinger.fingerId, Touch::Phase::Moved, FingerPosition(event.tfinger));
                break;
            case SDL_FINGERUP:
                Change(event.tfinger.fingerId, Touch::Phase::Ended, FingerPosition(event.tfinger));
                break;
            case SDL_KEYDOWN: {
                const Key key = KeyOf(event.key.keysym.sym);
                const uint16_t held = event.key.keysym.mod;
                if (event.key.keysym.sym == SDLK_F11 || (key == Key::Enter && (held & KMOD_ALT) != 0)) {
                    if (event.key.repeat == 0) FillScreen();
                    break;
                }
                if (key == Key::None) break;
                input_.keys.push_back(
                    {key, (held & KMOD_SHIFT) != 0, (held & KMOD_CTRL) != 0, event.key.repeat != 0});
                break;
            }
            case SDL_TEXTINPUT:
                input_.text += event.text.text;
                input_.composing.clear();
                break;
            case SDL_TEXTEDITING:
                input_.composing = event.edit.text;
                break;
            case SDL_TEXTEDITING_EXT:
                input_.composing = event.editExt.text ? event.editExt.text : "";
                SDL_free(event.editExt.text);
                break;
            default:
                break;
        }
    }

    Vec2 FingerPosition(const SDL_TouchFingerEvent& finger) const {
        return {finger.x * static_cast<float>(Width()), (1 - finger.y) * static_cast<float>(Height())};
    }

    void Change(int64_t finger, Touch::Phase phase, Vec2 position) {
        for (Touch& touch : input_.touches) {
            if (touch.finger != finger) continue;
            // A finger that came in this frame and has moved has still come.
            if (touch.phase != Touch::Phase::Began || phase == Touch::Phase::Ended) touch.phase = phase;
            touch.position = position;
            return;
        }
        input_.touches.push_back({finger, phase, position});
    }

    SDL_Window* window_ = nullptr;
    SDL_GLContext context_ = nullptr;
    Input input_;
    std::deque<SDL_Event> events_;  // that no frame has taken yet
    bool is_composing_ = false;     // after all of them
};

}  // namespace

bool IsWindowMinimized() {
    return is_minimized;
}
bool IsWindowSeen() {
    return is_open && !is_minimized;
}

std::unique_ptr<Host> Host::OpenWindow(const std::string& title, int width, int height) {
    return std::make_unique<WindowHost>(title, width, height);
}

}  // namespace engine
