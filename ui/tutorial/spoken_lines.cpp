/*
 * Steps through the keys of a talk: Pass counts the time and GoOn answers touches, both on the
 * text that Begin sets.
 */
#include "ui/tutorial/spoken_lines.h"

#include <utility>

#include "app/text/text_of.h"

namespace game {

void SpokenLines::Begin(const engine::Widget<engine::Text>& where, std::vector<std::string> keys,
                        float seconds_a_letter) {
    text_ = TypedText::On(where);
    keys_ = std::move(keys);
    letter_ = seconds_a_letter;
    // Without keys, nothing is typed, and GoOn returns true at once.
    if (!keys_.empty()) ShowLine(0);
}

void SpokenLines::ShowLine(size_t line) {
    line_ = line;
    seconds_shown_ = seconds_read_ = 0;
    text_->Type(TextOf(keys_[line]), letter_);
}

void SpokenLines::Pass(float seconds) {
    seconds_shown_ += seconds;
    if (text_->IsDone()) seconds_read_ += seconds;
}

bool SpokenLines::GoOn() {
    constexpr float touches_wait = 0.6f;  // seconds, so that nobody skips a line that he hasn't seen
    if (IsEmpty()) return true;
    if (seconds_shown_ < touches_wait) return false;
    // A touch on a half-typed line only completes it. The next one moves on without a new wait, as
    // seconds_shown_ isn't reset here.
    if (!text_->IsDone()) {
        text_->Finish();
    } else if (line_ + 1 < keys_.size()) {
        ShowLine(line_ + 1);
    } else {
        return true;
    }
    return false;
}

}  // namespace game
