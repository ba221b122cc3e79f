#pragma once

#include <string>
#include <vector>

#include "ui/base/typed_text.h"

namespace game {

// What somebody says, line after line and letter by letter, at the pace of whoever reads it.
class SpokenLines {
  public:
    static constexpr float usual_letter = 0.05f;  // seconds

    // By the keys of the texts.
    void Begin(const engine::Widget<engine::Text>& where, std::vector<std::string> keys,
               float seconds_a_letter = usual_letter);
    void Clear() { keys_.clear(); }
    // In each frame.
    void Pass(float seconds);
    // A touch: first it shows all of the line, the next one goes on. Answers whether all has been said.
    bool GoOn();

    bool IsEmpty() const { return keys_.empty(); }
    // Since all of the line is there.
    float SecondsRead() const { return seconds_read_; }

  private:
    void ShowLine(size_t line);

    engine::Widget<TypedText> text_;
    std::vector<std::string> keys_;
    size_t line_ = 0;
    float letter_ = usual_letter;
    float seconds_shown_ = 0, seconds_read_ = 0;  // the line
};

}  // namespace game
