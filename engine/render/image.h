#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/core/bytes.h"

namespace engine {

struct Pixel {
    uint8_t r = 0;
    uint8_t g = 0;
    uint8_t b = 0;
    uint8_t a = 255;

    constexpr bool operator==(const Pixel&) const = default;
};

// A picture in memory. y grows upwards, as on the screen: the first row is the lowest. Any thread.
struct Image {
    int width = 0;
    int height = 0;
    std::vector<Pixel> pixels;

    Image() = default;
    Image(int width, int height, Pixel fill = {0, 0, 0, 0})
        : width(width), height(height), pixels(static_cast<size_t>(width) * height, fill) {}

    Pixel& At(int x, int y) { return pixels[static_cast<size_t>(y) * width + x]; }
    const Pixel& At(int x, int y) const { return pixels[static_cast<size_t>(y) * width + x]; }
};

// From the bytes of a PNG or JPEG file. Broken ones give nothing, and a warning in the log.
// With a largest side, a JPEG is made smaller while it's read, which is quicker: by 2, 4 or 8, as long as it
// stays as large.
std::optional<Image> DecodeImage(ByteView file, int most_side = 0);

// The same picture with so many times fewer pixels each way: each is the mean of those whose place it takes.
Image Shrunk(const Image& image, int times);

Bytes EncodePng(const Image& image);
// Without opacity. Quality is 1 to 100.
Bytes EncodeJpeg(const Image& image, int quality = 75);

}  // namespace engine
