#include "engine/ui/picture.h"

#include <cmath>
#include <utility>

#include "engine/render/picture_part.h"
#include "engine/scene/scene_object.h"

namespace engine {

void Picture::SetSprite(Sprite sprite) {
    if (sprite == sprite_) return;
    sprite_ = std::move(sprite);
    Repaint();
}

void Picture::SetTint(const Color& tint) {
    if (std::exchange(tint_, tint) != tint) Repaint();
}

void Picture::SetUpperTint(const std::optional<Color>& tint) {
    if (std::exchange(upper_tint_, tint) != tint) Repaint();
}

void Picture::SetMirrored(bool mirrored) {
    if (std::exchange(mirrored_, mirrored) != mirrored) Repaint();
}

void Picture::SetWhole(bool whole) {
    if (std::exchange(whole_, whole) != whole) Repaint();
}

void Picture::SetAmount(float amount) {
    if (std::exchange(amount_, amount) != amount) Repaint();
}

void Picture::SetFill(Fill fill) {
    if (std::exchange(fill_, fill) != fill) Repaint();
}

void Picture::SetRadius(float radius) {
    if (std::exchange(radius_, radius) != radius) Repaint();
}

void Picture::UseNativeSize() {
    if (Attached() && sprite_.texture) Object().GetOrAdd<Area>().SetSize(NaturalSize(0));
}

Vec2 Picture::NaturalSize(float) {
    if (!sprite_.texture) return {};
    const Vec2 texels = {static_cast<float>(sprite_.texture->Width()),
                         static_cast<float>(sprite_.texture->Height())};
    const Vec2 size = sprite_.part.Size() * texels;
    return {std::round(size.x), std::round(size.y)};
}

void Picture::Paint(const Sheet& sheet) {
    PictureStyle style = {.tint = tint_,
                          .upper_tint = upper_tint_,
                          .part = sprite_.part,
                          .amount = amount_,
                          .fill = fill_,
                          .radius = sheet.Size(radius_),
                          .mirrored = mirrored_};
    if (sprite_.texture) {
        const Vec2 size = sheet.area.Size();
        const bool is_shade = sprite_.texture->Height() == 1;  // as high as its place
        if (!is_shade && !whole_) style.part = PartFor(size, *sprite_.texture, sprite_.part);
        sheet.list.Picture(sprite_.texture, whole_ ? PlaceOfWhole(size, NaturalSize(0)) : sheet.area, style);
    } else if (!sprite_.name.empty()) {
        sheet.list.Icon(sprite_.name, sheet.area, style);
    }
}

template const ComponentType& ComponentType::Of<Picture>();

}  // namespace engine
