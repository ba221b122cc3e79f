#include "engine/render/glyph_atlas.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {

// What grows is sent to the driver anew, within a frame that nobody should notice.
constexpr int atlas_width = 1024;
constexpr int first_height = 256;
constexpr int last_height = 512;
// Larger ones have a texture of their own: a few of them would fill this one, and stay there for ever.
constexpr int largest_shared = 256;
// Between two glyphs, so that none bleeds into its neighbour when it is drawn scaled.
constexpr int gap = 1;

}  // namespace

GlyphAtlas& GlyphAtlas::Shared() {
    static GlyphAtlas& atlas = *new GlyphAtlas;
    return atlas;
}

GlyphPicture GlyphAtlas::Add(int width, int height, const std::vector<uint8_t>& coverage) {
    Image image(width, height);
    for (size_t i = 0; i < image.pixels.size(); ++i) image.pixels[i] = {255, 255, 255, coverage[i]};
    if (std::max(width, height) > largest_shared) {
        const auto own = textures_.insert(textures_.begin(), std::make_unique<Texture>(std::move(image)));
        return {own->get(), 0, 0, static_cast<uint16_t>(width), static_cast<uint16_t>(height)};
    }
    Shelf& shelf = ShelfFor(width + gap, height + gap);
    Texture& texture = *textures_.back();
    texture.WriteUnseen(shelf.used, shelf.y, image);
    const GlyphPicture picture = {&texture, static_cast<uint16_t>(shelf.used), static_cast<uint16_t>(shelf.y),
                                  static_cast<uint16_t>(width), static_cast<uint16_t>(height)};
    shelf.used += width + gap;
    return picture;
}

GlyphAtlas::Shelf& GlyphAtlas::ShelfFor(int width, int height) {
    // A shelf may waste a quarter of its height, rather than have one for every size.
    for (Shelf& shelf : shelves_) {
        if (shelf.height >= height && shelf.height * 3 <= height * 4 && shelf.used + width <= atlas_width) {
            return shelf;
        }
    }
    const int shelf_height = height + height / 8;
    int y = shelves_.empty() ? gap : shelves_.back().y + shelves_.back().height;
    if (shelves_.empty() || y + shelf_height > last_height) {
        textures_.push_back(std::make_unique<Texture>(Image(atlas_width, first_height)));
        shelves_.clear();
        y = gap;
    }
    Texture& texture = *textures_.back();
    while (y + shelf_height > texture.Height()) texture.GrowTo(texture.Height() * 2);
    return shelves_.emplace_back(Shelf{y, shelf_height, gap});
}

}  // namespace engine
