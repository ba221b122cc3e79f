#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/core/ref.h"
#include "engine/render/texture.h"

namespace engine {

// Where a glyph stands in the atlas, in texels.
struct GlyphPicture {
    Texture* texture = nullptr;
    uint16_t x = 0;
    uint16_t y = 0;
    uint16_t width = 0;
    uint16_t height = 0;
};

// Small one-coloured shapes, packed into a texture that grows as more are needed, so that the texts and icons
// of a whole screen are drawn together. What is in stays where it is, for ever.
class GlyphAtlas {
  public:
    // The process's own.
    static GlyphAtlas& Shared();

    // `coverage` has a byte for each pixel, the lowest row first.
    GlyphPicture Add(int width, int height, const std::vector<uint8_t>& coverage);

  private:
    struct Shelf {
        int y;
        int height;
        int used;  // from the left
    };

    Shelf& ShelfFor(int width, int height);

    std::vector<std::unique_ptr<Texture>> textures_;  // the last one is being filled
    std::vector<Shelf> shelves_;                      // of the last one, from the lowest up
};

}  // namespace engine
