#include "ui/base/typed_text.h"

#include <utility>

#include "engine/scene/runtime.h"

namespace game {

size_t BytesOfLetters(std::string_view text, int count) {
    size_t place = 0;
    while (place < text.size()) {
        const std::string_view rest = text.substr(place);
        const bool is_mark = rest.starts_with("<color=") || rest.starts_with("</color>");
        const size_t end_of_mark = is_mark ? rest.find('>') : rest.npos;
        if (end_of_mark != rest.npos) {
            place += end_of_mark + 1;
            continue;
        }
        if (count-- <= 0) break;
        do ++place;
        while (place < text.size() && (static_cast<uint8_t>(text[place]) & 0xC0) == 0x80);
    }
    return place;
}

void TypedText::Type(std::string text, float seconds_a_letter) {
    Target().SetValue(std::move(text));
    pace_ = seconds_a_letter;
    seconds_ = 0;
    is_done_ = false;
    OnStep();
}

void TypedText::Finish() {
    is_done_ = true;
    Target().ShowUntil(std::string::npos);
}

void TypedText::OnStep() {
    if (is_done_) return;
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (pace_ <= 0) return Finish();
    const std::string& text = Target().Value();
    const size_t typed = BytesOfLetters(text, static_cast<int>(seconds_ / pace_));
    typed < text.size() ? Target().ShowUntil(typed) : Finish();
}

}  // namespace game
