#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/core/ref.h"
#include "engine/core/signal.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"
#include "engine/scene/kept_component.h"
#include "engine/scene/scene_object.h"

namespace engine {

struct Input;

enum class PointerStep : uint8_t {
    Enter,  // the pointer comes over the object...
    Leave,  // ...and goes, also while it's pressed
    Press,
    Hold,     // in each frame between press and release
    Release,  // wherever the pointer is by then
    Click,    // released over the object that was pressed
    BeginDrag,
    Drag,  // in each frame in which the pointer has moved
    EndDrag,
    Wheel,
};
inline constexpr size_t pointer_steps = 10;

struct PointerEvent {
    PointerStep step = PointerStep::Press;
    Vec2 position = {};  // pixels, like all here
    Vec2 moved = {};     // since the last frame
    Vec2 pressed_at = {};
    double held = 0;            // seconds since the press, in real time
    Vec2 wheel = {};            // notches
    Ref<SceneObject> hit = {};  // the foremost object under the pointer
};

// What a component derives from to hear of the pointer. An event goes to the object that was hit, else to the
// nearest one above it that wants such events.
class PointerHandler {
  public:
    virtual ~PointerHandler() = default;
    virtual bool Wants(PointerStep step) const = 0;
    virtual void OnPointer(const PointerEvent& event) = 0;
    // Whether a double tap is meant as one click. Who goes on tapping means each tap but the second.
    virtual bool TakesTwoTapsAsOne() const { return false; }
};

// Lets anybody listen to the pointer on any object: listener.On(PointerStep::Press).Add(...).
class PointerListener final : public Component, public PointerHandler {
  public:
    using Event = Signal<const PointerEvent&>;

    Event& On(PointerStep step) { return events_[static_cast<size_t>(step)]; }

    bool Wants(PointerStep step) const override { return events_[static_cast<size_t>(step)].Count() > 0; }
    void OnPointer(const PointerEvent& event) override { On(event.step).Raise(event); }

  private:
    std::array<Event, pointer_steps> events_;
};

// Follows the mouse, or the first finger, and tells the widgets. What was pressed keeps its release and its
// drags wherever the pointer goes, and whatever becomes of the object, as long as it's visible.
class Pointer final : public Component {
  public:
    // Seconds between two taps that are one.
    static constexpr double double_tap = 0.3;
    // Seconds for which nobody has seen yet what a click has brought. Whoever taps again where he has clicked
    // doesn't mean it, however long the answer has taken.
    static constexpr double unseen = 0.4;

    static Pointer& Current() { return KeptComponent<Pointer>(); }

    // All objects that can be touched at a pixel, the foremost first.
    static std::vector<SceneObject*> HitsAt(Vec2 position);
    // What a touch there reaches of this object and all below it; null when something else lies in front.
    static SceneObject* HitOf(const SceneObject& object, Vec2 position);
    // Whether the pointer is over a widget in this frame.
    bool OverInterface() const { return over_interface_; }
    // Whether a press that has come so far is a drag: a finger slips a little with each tap.
    static bool HasStrayed(Vec2 from, Vec2 to);
    // Whether the press of this frame doesn't mean what is there, as that has only just come. No widget hears
    // of it, and whoever looks at the input by himself passes over it.
    bool IgnoresPress() const { return ignores_press_; }
    // Whether the latest press is the second one of a double tap that is meant as one click. It may be held.
    bool IgnoresClick() const { return ignores_click_; }
    // What is pressed or was tapped on this object stands for something else from now on, such as the next
    // row of a list.
    void Forget(const SceneObject& object);
    // Whether the drag that is going on belongs to this object.
    bool Drags(const SceneObject& object) const { return dragging_ && dragged_ == &object; }

    // Hands an event to the object, or to the nearest one above that wants it. False when there is none.
    static bool Send(SceneObject& object, const PointerEvent& event);
    // The drag that is going on belongs to this object from now on, or to the nearest one above that wants
    // it. It begins anew there. False when there is none; then nothing changes.
    bool PassDragTo(SceneObject& object);

    void OnCreate() override;

  private:
    void Follow();
    void Hover();
    void Press();
    void Move();
    void Release();
    void Tell(const Ref<SceneObject>& object, PointerStep step);
    // Whether this press comes so soon after the latest click that it's one tap more.
    bool IsQuick() const;
    // What a click there reaches; null for nothing that wants any.
    SceneObject* Meant() const;
    void WatchLastClick(const Input& input);
    bool IsUnseen() const;

    struct Clicked {
        Ref<SceneObject> object;
        bool is_nothing = false;  // that wants clicks, such as a battle's field

        // Not any more when the object is gone.
        bool Is(const SceneObject* meant) const { return meant ? object == meant : is_nothing; }
    };
    static constexpr double never = -1000;

    PointerEvent event_;  // the latest
    bool down_ = false;
    bool dragging_ = false;
    bool by_finger_ = false;
    bool over_interface_ = false;
    bool ignores_press_ = false;
    bool ignores_click_ = false;
    double pressed_when_ = 0;
    Ref<SceneObject> hovered_;
    Ref<SceneObject> pressed_;
    Ref<SceneObject> clicked_;
    Clicked last_clicked_;
    int taps_ = 0;  // in a row, on last_clicked_
    Vec2 last_click_at_;
    double last_click_when_ = never;
    Clicked there_;  // what a click at that place reaches now
    double there_since_ = never;
    Ref<SceneObject> dragged_;
};

}  // namespace engine
