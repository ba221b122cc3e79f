#pragma once

#include <optional>

#include "engine/render/image.h"

namespace engine {

// From a file of the player's own, which may be much larger than anything that the game shows: upright, and
// with no side longer than this. Takes a while, so better on another thread.
std::optional<Image> DecodePhoto(ByteView file, int most_side);

// Of a PNG or JPEG file, whose pixels aren't read: that can take long, however small it is. Nothing for a
// broken one.
struct PictureSize {
    int width = 0, height = 0;
};
std::optional<PictureSize> SizeOfPicture(ByteView file);

// Another size of the same picture.
Image Resized(const Image& image, int width, int height);

}  // namespace engine
