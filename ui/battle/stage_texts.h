#pragma once

#include <string>
#include <string_view>
#include <unordered_map>

#include "engine/render/text_block.h"

namespace game {

// Lines of text above the field. They are asked for in every frame, and only laid out when they are new.
class StageTexts {
  public:
    // The reference is valid until the end of the frame.
    const engine::TextBlock& Find(std::string_view text, const engine::TextStyle& style, float width);
    // Drops the lines for which nobody has asked in the last frame.
    void BeginFrame();

  private:
    struct Line {
        std::string text;
        engine::TextStyle style;
        float width;
        engine::TextBlock block;
        bool is_shown = true;
    };

    std::unordered_multimap<size_t, Line> lines_;  // by the hash of the text
};

}  // namespace game
