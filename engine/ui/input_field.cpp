#include "engine/ui/input_field.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "engine/core/main_thread.h"
#include "engine/core/utf8.h"
#include "engine/render/display.h"
#include "engine/render/text_block.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/area.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

constexpr float margin = 14;  // points beside the text
constexpr std::string_view dot = "•";

Ref<InputField>& FocusedField() {
    static Ref<InputField> field;
    return field;
}

bool Continues(char byte) {
    return (byte & 0xC0) == 0x80;
}

size_t Next(std::string_view text, size_t place) {
    if (place < text.size()) ++place;
    while (place < text.size() && Continues(text[place])) ++place;
    return place;
}

size_t Previous(std::string_view text, size_t place) {
    if (place > 0) --place;
    while (place > 0 && Continues(text[place])) --place;
    return place;
}

// Words end at blanks, and where Chinese meets Latin.
enum class Sign { Blank, Latin, Other };
Sign SignAt(std::string_view text, size_t place) {
    if (text[place] == ' ' || text.substr(place).starts_with("\u3000")) return Sign::Blank;
    return (text[place] & 0x80) == 0 ? Sign::Latin : Sign::Other;
}
size_t WordEnd(std::string_view text, size_t place) {
    const size_t begin = place;
    while (place < text.size() && SignAt(text, place) == SignAt(text, begin)) place = Next(text, place);
    return place;
}
size_t WordBegin(std::string_view text, size_t place) {
    const size_t last = Previous(text, place);
    while (place > 0 && SignAt(text, Previous(text, place)) == SignAt(text, last))
        place = Previous(text, place);
    return place;
}

size_t CharactersIn(std::string_view text) {
    return static_cast<size_t>(std::count_if(text.begin(), text.end(), [](char c) { return !Continues(c); }));
}

TextStyle StyleFor(float scale, const Color& color = look::text) {
    return {.size = look::body_size * scale, .color = color, .markup = Markup::None};
}

// Where the characters of a line begin, in pixels from its left end. Texts can be long: each is laid out
// once, whatever is asked of it.
class Ruler {
  public:
    Ruler(std::string_view text, const TextStyle& style) : block_(text, style) {}

    float PlaceOf(size_t byte) const {
        const auto next = std::lower_bound(Characters().begin(), Characters().end(), byte,
                                           [](const auto& one, size_t byte) { return one.byte < byte; });
        if (next != Characters().end()) return next->pen;
        return Characters().empty() ? 0 : Characters().back().pen + Characters().back().glyph->advance;
    }
    // The first byte that is not left of a place.
    size_t ByteAt(float place) const {
        const auto found = std::find_if(Characters().begin(), Characters().end(),
                                        [&](const auto& one) { return one.pen >= place; });
        return found != Characters().end() ? found->byte : std::string::npos;
    }

  private:
    const std::vector<TextBlock::Character>& Characters() const { return block_.Characters(); }

    TextBlock block_;
};

}  // namespace

// ---- value

std::string InputField::Trimmed() const {
    std::string_view text = value_;
    for (size_t before = std::string_view::npos; before != text.size();) {
        before = text.size();
        for (const std::string_view blank : {" ", "\t", "\r", "\n", "\u3000"}) {
            if (text.starts_with(blank)) text.remove_prefix(blank.size());
            if (text.ends_with(blank)) text.remove_suffix(blank.size());
        }
    }
    return std::string(text);
}

void InputField::SetValue(std::string value) {
    const std::string before = value_;
    SetValueSilently(std::move(value));
    if (value_ != before) changed.Raise(std::string(value_));
}

void InputField::SetValueSilently(std::string value) {
    if (value == value_) return;
    const std::string behind = value_.substr(caret_);  // stays there if it's still the same
    value_ = IsUtf8(value) ? std::move(value) : RepairUtf8(value);
    caret_ = anchor_ = value_.size() - (value_.ends_with(behind) ? behind.size() : 0);
    Repaint();
}

void InputField::TypeAnew(std::string_view text) {
    anchor_ = 0;
    caret_ = value_.size();
    Type(text);
    MoveCaret(value_.size(), false);
}

void InputField::SetPlaceholder(std::string placeholder) {
    placeholder_ = std::move(placeholder);
    Repaint();
}

void InputField::SetContent(Content content) {
    content_ = content;
    first_ = 0;
    Repaint();
}

void InputField::SetReadable(bool readable) {
    readable_ = readable;
    first_ = 0;
    Repaint();
}

// ---- focus

void InputField::Focus() {
    if (focused_ || !Visible() || !Interactable()) return;
    if (FocusedField()) FocusedField()->Unfocus();
    FocusedField() = this;
    focused_ = true;
    used_ = false;
    focused_when_ = Runtime::Current().Clock().real_total;
    Display::Current().Screen().StartTyping(Area::Of(Object())->ScreenRect());
    Repaint();
    focused.Raise();
}

void InputField::Unfocus() {
    if (!std::exchange(focused_, false)) return;
    FocusedField() = nullptr;
    // Letters that were to become a word stay what they are. The blanks between them aren't the player's.
    std::string letters = std::exchange(composing_, {});
    std::erase(letters, ' ');
    if (!letters.empty()) Type(letters);
    anchor_ = caret_;
    if (Display::Exists()) Display::Current().Screen().StopTyping();
    Repaint();
    ended.Raise(std::string(value_));
}

const InputField* InputField::Typing() {
    return FocusedField().Get();
}

bool InputField::Composing() const {
    // The last key of a composed word arrives when composing has already ended.
    return !composing_.empty() || !Display::Current().CurrentInput().composing.empty();
}

void InputField::OnCreate() {
    Control::OnCreate();
    focused_ = false;  // one copied from a focused one is not
}

void InputField::OnHide() {
    Unfocus();
    Control::OnHide();
}

bool InputField::Wants(PointerStep step) const {
    return step == PointerStep::Hold || step == PointerStep::Drag || Control::Wants(step);
}

void InputField::OnPointer(const PointerEvent& event) {
    Control::OnPointer(event);
    if (event.step == PointerStep::Press) Focus();
    used_ |= event.step == PointerStep::Press;
    if (!focused_ || (event.step != PointerStep::Press && event.step != PointerStep::Hold)) return;
    const Area& area = *Area::Of(Object());
    const float x = Object().ToLocal(event.position).x - area.LocalRect().x - margin;
    const size_t place = PlaceAt(x * CanvasScale());
    if (event.step == PointerStep::Press) {
        const double now = Runtime::Current().Clock().real_total;
        const bool twice = now - std::exchange(pressed_when_, now) < Pointer::double_tap && place == caret_;
        MoveCaret(place, false);
        if (twice) SelectWordAt(place);
    } else if (place != caret_ && event.position != event.pressed_at) {
        MoveCaret(place, true);
    }
}

void InputField::SelectWordAt(size_t place) {
    // A place behind a word belongs to it.
    const bool is_behind = place == value_.size() || SignAt(value_, place) == Sign::Blank;
    const size_t sign = is_behind ? Previous(value_, place) : place;
    MoveCaret(WordBegin(value_, Next(value_, sign)), false);
    MoveCaret(WordEnd(value_, sign), true);
}

void InputField::OnStep() {
    if (!focused_) return;
    const Input& input = Display::Current().CurrentInput();
    if (input.pressed && !Pointer::Current().IgnoresPress()) {
        const std::vector<SceneObject*> hits = Pointer::HitsAt(input.pointer);
        if (hits.empty() || !hits.front()->IsBelow(Object())) return Unfocus();
    }
    if (!Composing()) {
        for (const KeyPress& press : input.keys) {
            if (focused_) PressKey(press);
        }
    }
    if (!focused_) return;
    if (!input.text.empty()) Type(input.text);
    used_ |= !input.text.empty() || !input.composing.empty();
    if (composing_.empty() && !input.composing.empty()) EraseSelection();
    if (std::exchange(composing_, input.composing) != input.composing) Repaint();
    const bool seen = std::fmod(Runtime::Current().Clock().real_total - focused_when_, 1.0) < 0.5;
    if (std::exchange(caret_seen_, seen) != seen) Repaint();
}

// ---- typing

void InputField::PressKey(const KeyPress& press) {
    const auto copy = [this] {
        const bool secret = IsHidden();
        if (caret_ != anchor_ && !secret) Display::Current().Screen().SetClipboardText(Selection());
        return !secret;
    };
    if (press.control) {
        if (press.key == Key::Left || press.key == Key::Right) {
            const auto end_of = press.key == Key::Left ? &WordBegin : &WordEnd;
            const size_t place = end_of(value_, caret_);
            const std::string_view passed = std::string_view(value_).substr(
                std::min(place, caret_), std::max(place, caret_) - std::min(place, caret_));
            const bool only_blanks = !passed.empty() && SignAt(passed, 0) == Sign::Blank;
            return MoveCaret(only_blanks ? end_of(value_, place) : place, press.shift);
        }
        switch (static_cast<char>(press.key)) {
            case 'a':
                anchor_ = 0;
                return MoveCaret(value_.size(), true);
            case 'c':
                copy();
                return;
            case 'x':
                if (copy()) EraseSelection();
                return;
            case 'v':
                return Type(Display::Current().Screen().ClipboardText());
            default:
                return;
        }
    }
    switch (press.key) {
        case Key::Left:
            return MoveCaret(Previous(value_, caret_), press.shift);
        case Key::Right:
            return MoveCaret(Next(value_, caret_), press.shift);
        case Key::Home:
            return MoveCaret(0, press.shift);
        case Key::End:
            return MoveCaret(value_.size(), press.shift);
        case Key::Backspace:
        case Key::Delete:
            if (caret_ == anchor_) {
                anchor_ = press.key == Key::Delete ? Next(value_, caret_) : Previous(value_, caret_);
            }
            return EraseSelection();
        case Key::Enter:
            // Who finds nothing types something else, and who strikes it again means the same button.
            used_ = false;
            if (Object().Get<EnterPresses>()) return;
            // In the next frame, as KeyboardFocus may lead on: between two fields, the window would throw
            // letters away.
            return MainThread::Post([field = Ref(this)] {
                if (field) field->Unfocus();
            });
        case Key::Escape:
            return Unfocus();
        default:
            return;
    }
}

void InputField::MoveCaret(size_t place, bool select) {
    caret_ = place;
    if (!select) anchor_ = place;
    focused_when_ = Runtime::Current().Clock().real_total;  // a caret that moves is seen
    Repaint();
}

std::string InputField::Selection() const {
    return value_.substr(std::min(caret_, anchor_), std::max(caret_, anchor_) - std::min(caret_, anchor_));
}

void InputField::EraseSelection() {
    if (caret_ != anchor_) Type("");
}

// Takes the place of the selection.
void InputField::Type(std::string_view text) {
    const size_t begin = std::min(caret_, anchor_);
    const std::string typed = Accepted(text);
    if (typed.empty() && (caret_ == anchor_ || !text.empty())) return;
    value_.replace(begin, Selection().size(), typed);
    MoveCaret(begin + typed.size(), false);
    changed.Raise(std::string(value_));
}

std::string InputField::Accepted(std::string_view text) const {
    const std::string whole = RepairUtf8(text);
    const size_t begin = std::min(caret_, anchor_);
    const auto units = [](std::string_view part) { return static_cast<int>(Utf16Units(part)); };
    int room = limit_ - units(value_) + units(Selection());
    std::string accepted;
    for (size_t at = 0; at < whole.size();) {
        const std::string_view character = std::string_view(whole).substr(at, Next(whole, at) - at);
        at += character.size();
        const char first = character[0];
        if (static_cast<uint8_t>(first) < 0x20 || first == 0x7F) continue;
        if (content_ == Content::Integer || content_ == Content::Digits) {
            const bool sign = content_ == Content::Integer && first == '-' && begin == 0 && accepted.empty();
            if (!sign && (first < '0' || first > '9')) continue;
        }
        room -= units(character);
        if (limit_ > 0 && room < 0) break;
        accepted += character;
    }
    return accepted;
}

// ---- looks

std::string InputField::Shown() const {
    std::string shown;
    if (IsHidden()) {
        for (size_t i = CharactersIn(value_); i > 0; --i) shown += dot;
    } else {
        shown = value_;
    }
    return shown.insert(ToShown(caret_), composing_);
}

// Without what is being composed.
size_t InputField::ToShown(size_t place) const {
    return IsHidden() ? CharactersIn(std::string_view(value_).substr(0, place)) * dot.size() : place;
}

// The gap between two characters that is nearest, by the distance from the left end of what is seen.
size_t InputField::PlaceAt(float x) const {
    const std::string shown = Shown();
    const Ruler ruler(shown, StyleFor(CanvasScale()));
    const float wanted = ruler.PlaceOf(first_) + std::max(x, 0.0f);
    size_t nearest = 0;
    float least = std::numeric_limits<float>::infinity();
    for (size_t place = 0, seen = 0;; place = Next(value_, place), seen = Next(shown, seen)) {
        const float distance = std::abs(ruler.PlaceOf(seen) - wanted);
        if (distance <= least) nearest = place;
        least = std::min(least, distance);
        if (place == value_.size()) return nearest;
    }
}

void InputField::Paint(const Sheet& sheet) {
    const Color border = focused_ || Hovered() ? look::gold : look::line;
    sheet.list.Box(sheet.area, {look::field, look::field, sheet.Size(10), border, sheet.Line(1)});

    const float side = std::round(sheet.Size(margin));
    const Rect room = {side, 0, sheet.area.width - 2 * side - sheet.Size(end_), sheet.area.height};
    const TextStyle style = StyleFor(sheet.scale, Interactable() ? look::text : look::note);
    const std::string shown = Shown();
    if (shown.empty()) sheet.list.Text(placeholder_, room, StyleFor(sheet.scale, look::note));

    // Begin as far to the left as the caret allows.
    const size_t caret = ToShown(caret_) + composing_.size();
    const Ruler ruler(shown, style);
    if (!focused_ || ruler.PlaceOf(shown.size()) <= room.width) {
        first_ = 0;
    } else {
        first_ = std::min(std::max(first_, ruler.ByteAt(ruler.PlaceOf(caret) - room.width)), caret);
    }

    const float line = std::round(sheet.Size(look::body_size * 1.4f));
    const auto mark = [&](size_t begin, size_t end) {
        const auto from_first = [&](size_t byte) {
            return std::round(ruler.PlaceOf(std::max(byte, first_)) - ruler.PlaceOf(first_));
        };
        const float left = from_first(begin);
        const float right = std::min(room.width, from_first(end));
        return Rect{room.x + left, std::round((room.height - line) / 2), right - left, line};
    };
    if (focused_ && caret_ != anchor_ && composing_.empty()) {
        const size_t begin = ToShown(std::min(caret_, anchor_));
        const size_t end = ToShown(std::max(caret_, anchor_));
        sheet.list.Box(mark(begin, end), Hex(0x35608f));
    }
    if (!shown.empty()) {
        const TextBlock block(std::string_view(shown).substr(first_), style,
                              {.width = room.width, .lines = 1, .ellipsis = !focused_});
        sheet.list.Text(block, room);
    }
    if (!composing_.empty()) {
        Rect under = mark(caret - composing_.size(), caret);
        under.height = sheet.Line(1);
        sheet.list.Box(under, look::gold);
    }
    if (focused_ && caret_seen_) {
        Rect bar = mark(caret, caret);
        bar.width = sheet.Line(1.5f);
        sheet.list.Box(bar, look::gold);
    }
}

template const ComponentType& ComponentType::Of<InputField>();

}  // namespace engine
