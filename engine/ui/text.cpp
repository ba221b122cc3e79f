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

// Measured in the pixels in which it will be seen: characters are a little wider in some sizes. What fits as
// it was designed is shown whole in those, too, and takes that little more.
TextBlock Text::Block(float width, float scale, bool ellipsis) const {
    const auto at_scale = [&](float shown_scale, float room) {
        return TextBlock(text_,
                         {.size = style_.size * shown_scale,
                          .color = style_.color,
                          .outline = style_.outline * shown_scale},
                         {.width = room, .lines = style_.lines, .ellipsis = ellipsis});
    };
    constexpr float wider = 1 + 1.f / 16, pixel = 1;  // widgets are rounded to pixels
    TextBlock block = at_scale(scale, width);
    const bool is_cut = block.ShownBytes() < text_.size();
    if (is_cut && scale != 1 && at_scale(1, (width + pixel) / scale).ShownBytes() == text_.size())
        return at_scale(scale, width * wider);
    return block;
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
