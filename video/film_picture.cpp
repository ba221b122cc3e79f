#include "video/film_picture.h"

#include <algorithm>
#include <utility>

#include "engine/templates/painted_picture.h"

namespace game {

FilmPicture::FilmPicture(Style style) : style_(style) {
    SetBlocksTouches(false);
}

void FilmPicture::SetTexture(const engine::Ref<engine::Texture>& texture) {
    texture_ = texture;
    Repaint();  // it may have another size by now
}

void FilmPicture::SetTint(const engine::Color& tint) {
    if (std::exchange(tint_, tint) != tint) Repaint();
}

void FilmPicture::Paint(const engine::Sheet& sheet) {
    if (!texture_ || texture_->Width() == 0) return;
    if (style_ == Style::Portrait) return PaintStandingOn(sheet.list, sheet.area, texture_, tint_);
    const float width = static_cast<float>(texture_->Width()),
                height = static_cast<float>(texture_->Height());
    const float scale = std::max(sheet.area.width / width, sheet.area.height / height);
    const engine::Vec2 part = {sheet.area.width / scale / width, sheet.area.height / scale / height};
    sheet.list.Picture(texture_, sheet.area,
                       {.tint = tint_, .part = {(1 - part.x) / 2, (1 - part.y) / 2, part.x, part.y}});
}

}  // namespace game
