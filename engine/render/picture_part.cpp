#include "engine/render/picture_part.h"

#include <algorithm>
#include <cmath>

#include "engine/render/texture.h"

namespace engine {

Rect PartFor(Vec2 size, const Texture& picture, const Rect& part) {
    const float own = part.width * static_cast<float>(picture.Width()) /
                      (part.height * static_cast<float>(picture.Height()));
    const float wanted = size.x / size.y;
    const Vec2 middle = part.Size() * Vec2{std::min(1.0f, wanted / own), std::min(1.0f, own / wanted)};
    const Vec2 corner = part.Center() - middle / 2;
    return {corner.x, corner.y, middle.x, middle.y};
}

Rect PlaceOfWhole(Vec2 size, Vec2 texels) {
    const float scale = std::min(size.x / texels.x, size.y / texels.y);
    const Vec2 whole = {std::round(texels.x * scale), std::round(texels.y * scale)};
    return {std::round((size.x - whole.x) / 2), 0, whole.x, whole.y};
}

}  // namespace engine
