#pragma once

#include <cstddef>
#include <string>
#include <string_view>

#include "engine/ui/text.h"
#include "ui/base/add_on.h"

namespace game {

// Lets a text appear letter by letter, as somebody says it.
//
//     TypedText::On(desc_text)->Type("灯还亮着。", 0.05f);
class TypedText final : public AddOn<TypedText> {
  public:
    TypedText() = default;
    TypedText(const TypedText& other) : AddOn(other) {}

    void Type(std::string text, float seconds_a_letter);
    // Shows the whole text at once.
    void Finish();
    bool IsDone() const { return is_done_; }

    void OnStep() override;

  private:
    engine::Text& Target() const { return *Object().Get<engine::Text>(); }

    float pace_ = 0;     // seconds a letter
    float seconds_ = 0;  // since the first one
    bool is_done_ = true;
};

// How many bytes the first letters of a text take. Marks of colours don't count as letters.
size_t BytesOfLetters(std::string_view text, int count);

}  // namespace game
