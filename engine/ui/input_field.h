#pragma once

#include <string>
#include <string_view>

#include "engine/core/signal.h"
#include "engine/render/input.h"
#include "engine/ui/control.h"

namespace engine {

// A line of text that the player types. Positions are bytes of the text.
class InputField final : public Control {
  public:
    // Of digits, such as a telephone's number, a pasted text leaves nothing else.
    enum class Content { Any, Password, Integer, Digits };

    explicit InputField(std::string placeholder = "") : placeholder_(std::move(placeholder)) {}

    Signal<> focused;
    Signal<const std::string&> changed;  // after each real change, whoever made it
    Signal<const std::string&> ended;    // when the player is done: Enter, Escape or a press elsewhere

    const std::string& Value() const { return value_; }
    std::string Trimmed() const;  // without the blanks around it
    void SetValue(std::string value);
    void SetValueSilently(std::string value);
    // In place of all that stands there, as if the player had typed it: in one line, and no longer than he
    // may.
    void TypeAnew(std::string_view text);
    void SetPlaceholder(std::string placeholder);
    void SetContent(Content content);
    // Whether a password is seen as it is, and not as dots.
    void SetReadable(bool readable);
    // In UTF-16 units, as servers count; 0 for none.
    void SetLimit(int limit) { limit_ = limit; }
    // Points at its end that the text leaves to something else, such as a button in there.
    void SetEnd(float width) { end_ = width; }

    void Focus();
    void Unfocus();
    bool Focused() const { return focused_; }
    // Whether the player has touched it, or typed, since it was focused. Until then it may have been focused
    // for him, and Escape isn't meant for it alone.
    bool IsUsed() const { return used_; }
    // The one that is focused; null where there is none.
    static const InputField* Typing();
    // Whether an input method is at work, for which all keys are meant.
    bool Composing() const;

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;

    void OnCreate() override;
    void OnStep() override;
    void OnHide() override;

  protected:
    void OnClick() override {}
    void Paint(const Sheet& sheet) override;

  private:
    void PressKey(const KeyPress& press);
    void Type(std::string_view text);
    void MoveCaret(size_t place, bool select);
    void SelectWordAt(size_t place);
    void EraseSelection();
    std::string Selection() const;
    std::string Accepted(std::string_view text) const;

    bool IsHidden() const { return content_ == Content::Password && !readable_; }
    // What is seen in place of the text: dots for a password, and what an input method is putting together.
    std::string Shown() const;
    size_t ToShown(size_t place) const;
    size_t PlaceAt(float x) const;

    std::string value_;
    std::string placeholder_;
    std::string composing_;
    Content content_ = Content::Any;
    bool readable_ = false;
    int limit_ = 0;
    float end_ = 0;
    size_t caret_ = 0;
    size_t anchor_ = 0;  // the other end of the selection
    size_t first_ = 0;   // of what is shown: the first byte that finds room
    bool focused_ = false;
    bool used_ = false;
    bool caret_seen_ = true;
    double focused_when_ = 0;
    double pressed_when_ = -1;
};
extern template const ComponentType& ComponentType::Of<InputField>();

}  // namespace engine
