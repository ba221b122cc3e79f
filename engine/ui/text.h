#pragma once

#include <limits>
#include <string>

#include "engine/render/text_block.h"
#include "engine/ui/area.h"
#include "engine/ui/graphic.h"

namespace engine {

// Shows a text; <color=#rrggbb>...</color> colours a part of it. What finds no room ends in an ellipsis.
// Touches go through it.
class Text final : public Graphic, public Measured {
  public:
    static constexpr int any_number = std::numeric_limits<int>::max();

    struct Style {
        float size = 16;  // points
        Color color = Hex(0xeef4fb);
        AlignX align_x = AlignX::Left;
        AlignY align_y = AlignY::Middle;
        int lines = 1;      // at most
        float outline = 0;  // points around each character

        bool operator==(const Style&) const = default;
    };

    Text() : Text("") {}
    explicit Text(std::string text) : Text(std::move(text), Style()) {}
    Text(std::string text, const Style& style);

    const std::string& Value() const { return text_; }
    void SetValue(std::string text);
    // Shows only what stands before this byte, where it also stands in the whole text. Until the next
    // SetValue.
    void ShowUntil(size_t byte);
    const Style& CurrentStyle() const { return style_; }
    void SetStyle(const Style& style);
    const Color& TextColor() const { return style_.color; }
    void SetColor(const Color& color);

    // What the text would take on one line, in points.
    float PreferredWidth() const;
    // How many bytes of the text fit into the widget; never a part of a character.
    size_t FittingBytes() const;

    Vec2 NaturalSize(float width) override;

  protected:
    void Paint(const Sheet& sheet) override;

  private:
    TextBlock Block(float width, float scale, bool ellipsis = true) const;

    std::string text_;
    size_t shown_until_ = std::string::npos;
    Style style_;
};
extern template const ComponentType& ComponentType::Of<Text>();

}  // namespace engine
