#pragma once

#include <vector>

#include "engine/core/ref.h"
#include "engine/core/signal.h"
#include "engine/render/input.h"
#include "engine/render/paint_list.h"
#include "engine/render/painter.h"
#include "engine/scene/component.h"
#include "engine/scene/kept_component.h"

namespace engine {

class Button;
class Control;
class InputField;

// On a screen that has opened and waits for an answer: without a ring, Enter presses its gold button. Escape
// presses the one that closes it. Where there's nothing but a touch anywhere, both are one.
class AnsweredByKeys final : public Component {};

// On a field that has a button of its own, such as a search: Enter presses that one, and nothing gold, and
// the player can go on typing.
class EnterPresses final : public Component {
  public:
    Ref<Button> button;
};

// Lets a player use the interface without a pointer. Tab and the arrows move a ring among the controls that
// could be touched now, Enter or Space uses the one in it, Escape closes a list or a window that has opened,
// or takes the ring away. A control that is hidden or disabled loses the ring, and so does any when the
// pointer is pressed. Who types goes on to the next field with Enter, and from the last one to the gold
// button.
class KeyboardFocus final : public Component {
  public:
    static KeyboardFocus& Current() { return KeptComponent<KeyboardFocus>(); }

    // Null while the ring is nowhere.
    Control* Focused() const { return focused_.Get(); }
    void Focus(Control& control);
    void Drop();

    // Keys that neither a control nor somebody who types has a use for.
    Signal<const KeyPress&> unused;

    void OnCreate() override;

  private:
    void Follow();
    void PressKey(const KeyPress& press);
    void LeaveField(const InputField& field);
    // In the order in which they are read.
    std::vector<Control*> Reachable() const;
    void Step(bool back);
    // False when there is nothing on that side.
    bool Move(Vec2 way);
    void Use();
    void PressGold() const;
    // False when there's nothing to close.
    bool Escape();
    void Draw(Painter& painter);

    Ref<Control> focused_;
    Vec2 place_;  // where the ring was last, in pixels: the next one begins there
    bool has_place_ = false;
    PaintList ring_;
    Vec2 ring_size_;
};

}  // namespace engine
