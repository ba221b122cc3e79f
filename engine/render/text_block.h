#pragma once

#include <cstdint>
#include <limits>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/font.h"

namespace engine {

enum class Markup {
    Colors,  // <color=#rrggbb>...</color> colours what it holds; everything else stands as typed
    None,
};

struct TextStyle {
    float size = 16;  // pixels
    Color color = {};
    float line_height = 1.5f;                 // of the size
    float outline = 0;                        // pixels around each character
    std::optional<Color> outline_color = {};  // without one it's a soft shadow, which falls a little
    Markup markup = Markup::Colors;

    bool operator==(const TextStyle&) const = default;
};

// The room for a text. Lines break at words, and anywhere in Chinese; what does not fit is left out.
struct TextRoom {
    static constexpr float unlimited = std::numeric_limits<float>::infinity();

    float width = unlimited;
    int lines = std::numeric_limits<int>::max();
    bool ellipsis = true;  // in place of what is left out
};

// A text that is laid out: which characters stand where. Kept and drawn until the text changes.
class TextBlock {
  public:
    struct Character {
        const Glyph* glyph;
        const Glyph* outline;  // null without one
        int x;                 // where it is drawn, from the left end of the line
        float pen;             // where it begins, exactly
        uint32_t byte;         // where it begins in the text
        Color color;
    };
    struct Line {
        int first;  // of the characters
        int count;
        float width;
    };

    TextBlock() = default;
    TextBlock(std::string_view text, const TextStyle& style, const TextRoom& room = {});

    // Of the widest line, and of all lines together.
    Vec2 Size() const {
        return {width_, style_.size * style_.line_height * static_cast<float>(lines_.size())};
    }
    // How many bytes of the text have found room.
    size_t ShownBytes() const { return shown_bytes_; }
    // Leaves out what begins at this byte of the text or later. The rest stays where it is.
    void CutAt(size_t byte);

    const TextStyle& Style() const { return style_; }
    const std::vector<Line>& Lines() const { return lines_; }
    const std::vector<Character>& Characters() const { return characters_; }
    // Of a line, below the upper edge of the block. Capitals and Chinese stand in the middle of their line.
    float Baseline(int line) const;

  private:
    class Builder;

    TextStyle style_;
    std::vector<Character> characters_;
    std::vector<Line> lines_;
    float width_ = 0;
    size_t shown_bytes_ = 0;
};

// Of the text on one line.
float TextWidth(std::string_view text, const TextStyle& style);

}  // namespace engine
