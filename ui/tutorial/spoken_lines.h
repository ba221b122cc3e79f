#pragma once

#include <string>
#include <vector>

#include "ui/base/typed_text.h"

namespace game {

// Shows a talk line after line and letter by letter. The player decides when it goes on.
class SpokenLines {
  public:
    static constexpr float usual_letter = 0.05f;  // seconds

    // Begins a talk. `keys` are those of its texts.
    void Begin(const engine::Widget<engine::Text>& where, std::vector<std::string> keys,
               float seconds_a_letter = usual_letter);
    void Clear() { keys_.clear(); }
    // Called in each frame.
    void Pass(float seconds);
    // Called at a touch, which completes the line, or else goes on to the next one. Returns whether the talk
    // is over.
    bool GoOn();

    bool IsEmpty() const { return keys_.empty(); }
    // Seconds since the line was complete.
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
