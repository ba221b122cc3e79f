#include "engine/ui/text.h"

#include <cmath>
#include <utility>

#include "engine/scene/scene_object.h"

namespace engine {

Text::Text(std::string text, const Style& style) : text_(std::move(text)), style_(style) {
    SetBlocksTouches(false);
}

void Text::SetValue(std::string text) {
    ShowUntil(std::string::npos);
    if (text == text_) return;
    text_ = std::move(text);
    Repaint();
}

void Text::ShowUntil(size_t byte) {
    if (std::exchange(shown_until_, byte) != byte) Repaint();
}

void Text::SetStyle(const Style& style) {
    if (style == style_) return;
    style_ = style;
    Repaint();
}

void Text::SetColor(const Color& color) {
    Style style = style_;
    style.color = color;
    SetStyle(style);
}

// Measured in the pixels in which it will be seen: characters are a little wider in some sizes.
TextBlock Text::Block(float width, float scale, bool ellipsis) const {
    return TextBlock(text_,
                     {.size = style_.size * scale, .color = style_.color, .outline = style_.outline * scale},
                     {.width = width, .lines = style_.lines, .ellipsis = ellipsis});
}

float Text::PreferredWidth() const {
    const float scale = CanvasScale();
    return std::ceil(TextWidth(text_, {.size = style_.size * scale})) / scale;
}

size_t Text::FittingBytes() const {
    const float scale = CanvasScale();
    const Area* area = Attached() ? Area::Of(Object()) : nullptr;
    return area ? Block(std::round(area->Size().x * scale), scale, false).ShownBytes() : text_.size();
}

Vec2 Text::NaturalSize(float width) {
    const float scale = CanvasScale();
    const Vec2 size = Block(std::round(width * scale), scale).Size();
    // Whole pixels, so that it fits when the widget is rounded to them.
    return Vec2{std::ceil(size.x), std::ceil(size.y)} / scale;
}

void Text::Paint(const Sheet& sheet) {
    TextBlock block = Block(sheet.area.width, sheet.scale);
    block.CutAt(shown_until_);
    sheet.list.Text(block, sheet.area, style_.align_x, style_.align_y);
}

template const ComponentType& ComponentType::Of<Text>();

}  // namespace engine
