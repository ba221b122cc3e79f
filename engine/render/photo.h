#pragma once

#include <optional>

#include "engine/render/image.h"

namespace engine {

// From a file of the player's own, which may be much larger than anything that the game shows: upright, and
// with no side longer than this. Takes a while, so better on another thread.
std::optional<Image> DecodePhoto(ByteView file, int most_side);

// Another size of the same picture.
Image Resized(const Image& image, int width, int height);

}  // namespace engine
