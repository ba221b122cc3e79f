#include "video/film_picture.h"

#include <utility>

#include "engine/render/picture_part.h"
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
    sheet.list.Picture(texture_, sheet.area, {.tint = tint_, .part = PartFor(sheet.area.Size(), *texture_)});
}

}  // namespace game
