#pragma once

#include <algorithm>
#include <string>
#include <utility>

#include "engine/core/signal.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"

namespace engine {

// Base of what is pressed. One that is not interactable looks disabled and does nothing, but still keeps the
// press from what lies behind it.
class Control : public Graphic, public PointerHandler {
  public:
    bool Interactable() const { return interactable_ && !waiting_; }
    void SetInteractable(bool interactable);
    // Until something has been answered: meanwhile it's not interactable, whatever is said of it above.
    void SetWaiting(bool waiting);
    // Where each click costs something that doesn't come back, or undoes the one before.
    void SetTakesTwoTapsAsOne(bool takes) { takes_two_taps_as_one_ = takes; }
    bool TakesTwoTapsAsOne() const override { return takes_two_taps_as_one_; }

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;

    void OnCreate() override;
    void OnHide() override;

  protected:
    virtual void OnClick() = 0;
    // After a change of the four below.
    virtual void OnState() { Repaint(); }

    bool Hovered() const { return Interactable() && hovered_; }
    // Held down, with the pointer still over it.
    bool Pressed() const { return Hovered() && pressed_; }

  private:
    bool interactable_ = true;
    bool waiting_ = false;
    bool takes_two_taps_as_one_ = false;
    bool hovered_ = false;
    bool pressed_ = false;
};

class Button final : public Control {
  public:
    enum class Style {
        Plain,
        Main,    // gold, the one thing most people came to do; one a screen
        Quiet,   // for closing and the like
        Row,     // of a list: seen only under the pointer
        Chosen,  // row of a list
        Unseen,  // its children show where it is
    };

    Button() = default;
    explicit Button(std::string label, Style style = Style::Plain);

    Signal<> clicked;

    Style CurrentStyle() const { return style_; }
    void SetStyle(Style style);
    const std::string& Label() const { return label_; }
    void SetLabel(std::string label);
    // Left of the label, above it in a tall button, or in the middle without one.
    const std::string& Icon() const { return icon_; }
    void SetIcon(std::string name);
    // Whether it leads out of the window that it's on, as Escape does.
    bool Closes() const { return closes_; }
    void SetCloses(bool closes) { closes_ = closes; }

  protected:
    void OnClick() override { clicked.Raise(); }
    void OnState() override;
    void Paint(const Sheet& sheet) override;

  private:
    bool PaintTall(const Sheet& sheet, const Color& color) const;
    void PaintLine(const Sheet& sheet, const Color& color) const;

    std::string label_;
    std::string icon_;
    Style style_ = Style::Plain;
    bool closes_ = false;
};
extern template const ComponentType& ComponentType::Of<Button>();

// On or off: a box with a check mark.
class Toggle final : public Control {
  public:
    explicit Toggle(bool on = false) : on_(on) {}

    // After each real change, whoever made it.
    Signal<bool> changed;

    bool On() const { return on_; }
    void SetOn(bool on);
    void SetOnSilently(bool on);

  protected:
    void OnClick() override { SetOn(!on_); }
    void Paint(const Sheet& sheet) override;

  private:
    bool on_;
};
extern template const ComponentType& ComponentType::Of<Toggle>();

// A number between two others, chosen by pulling.
class Slider final : public Control {
  public:
    explicit Slider(float value = 0, float min = 0, float max = 1)
        : min_(min), max_(std::max(min, max)), value_(std::clamp(value, min_, max_)) {}

    // After each real change, whoever made it.
    Signal<float> changed;

    float Value() const { return value_; }
    float Min() const { return min_; }
    float Max() const { return max_; }
    // Clamped to the range, and rounded where only whole numbers count.
    void SetValue(float value);
    void SetValueSilently(float value);
    // One step up or down: a twentieth of the range, or the next whole number.
    void Nudge(float way);
    void SetRange(float min, float max);
    void SetWholeNumbers(bool whole);
    // Where the number counts only later: it can still be chosen.
    void SetPale(bool is_pale);

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;

  protected:
    void OnClick() override {}
    void Paint(const Sheet& sheet) override;

  private:
    float Allowed(float value) const;

    float min_;
    float max_;
    float value_;
    float before_ = 0;  // the press that goes on
    bool whole_ = false;
    bool is_pale_ = false;
};
extern template const ComponentType& ComponentType::Of<Slider>();

class ProgressBar final : public Graphic {
  public:
    explicit ProgressBar(float value = 0, const Color& top = Hex(0x6bd694),
                         const Color& bottom = Hex(0x3f9f65))
        : value_(value), top_(top), bottom_(bottom) {}

    float Value() const { return value_; }
    // 0 to 1; what is beyond looks like the nearest of the two.
    void SetValue(float value);
    void SetColors(const Color& top, const Color& bottom);

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    float value_;
    Color top_;
    Color bottom_;
};
extern template const ComponentType& ComponentType::Of<ProgressBar>();

}  // namespace engine
