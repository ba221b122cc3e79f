#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/math/vector.h"

namespace engine {

// What the player does, as it stands for one whole frame. Pixels, y up.

// Keys by what is printed on them; letters and digits are their own codes ('q', '1').
enum class Key : uint32_t {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Enter = 13,
    Escape = 27,
    Space = 32,
    Delete = 127,
    Left = 0x10000,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
};

struct KeyPress {
    Key key = Key::None;
    bool shift = false;
    bool control = false;
    bool repeated = false;  // held, not pressed again
};

// A finger on the screen, or the left mouse button.
struct Touch {
    enum class Phase { Began, Moved, Held, Ended };

    int64_t finger = mouse;
    Phase phase = Phase::Began;
    Vec2 position;

    static constexpr int64_t mouse = -1;
};

struct Input {
    // The mouse, or the finger that was first on the screen.
    Vec2 pointer = {};
    bool held = false;
    bool pressed = false;  // since the last frame; a quick tap is both pressed and released
    bool released = false;
    Vec2 wheel = {};  // notches, up and right are positive

    std::vector<Touch> touches = {};
    std::vector<KeyPress> keys = {};  // pressed since the last frame, in order
    std::string text = {};            // typed since the last frame
    std::string composing = {};       // what an input method is still putting together
    bool close_asked = false;
    bool uncovered = false;  // the window has to be shown again, even if nothing in it has changed
};

}  // namespace engine
