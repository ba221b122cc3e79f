#include "ui/base/typed_text.h"

#include <utility>

#include "engine/scene/runtime.h"

namespace game {

std::string FirstLetters(const std::string& text, int count) {
    constexpr std::string_view end_of_color = "</color>";
    bool is_colored = false;
    size_t place = 0;
    while (place < text.size()) {
        const std::string_view rest = std::string_view(text).substr(place);
        const bool begins = rest.starts_with("<color="), ends = rest.starts_with(end_of_color);
        const size_t tag = begins || ends ? rest.find('>') : rest.npos;
        if (tag != rest.npos) {
            is_colored = begins;
            place += tag + 1;
            continue;
        }
        if (count-- <= 0) break;
        do ++place;
        while (place < text.size() && (static_cast<uint8_t>(text[place]) & 0xC0) == 0x80);
    }
    std::string shown = text.substr(0, place);
    if (is_colored) shown += end_of_color;
    return shown;
}

void TypedText::Type(std::string text, float seconds_a_letter) {
    text_ = std::move(text);
    pace_ = seconds_a_letter;
    seconds_ = 0;
    is_done_ = false;
    OnStep();
}

void TypedText::Finish() {
    is_done_ = true;
    Target().SetValue(text_);
}

void TypedText::OnStep() {
    if (is_done_) return;
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    std::string shown = pace_ > 0 ? FirstLetters(text_, static_cast<int>(seconds_ / pace_)) : text_;
    if (shown == text_) return Finish();
    shown += ' ';  // more follows: a sentence that ends here doesn't take characters from the line above
    Target().SetValue(std::move(shown));
}

}  // namespace game
