#include "engine/render/photo.h"

#include <algorithm>
#include <cmath>

namespace engine {

namespace {

// Between the middles of four pixels.
Pixel SampleAt(const Image& image, float x, float y) {
    const auto clamp = [](int at, int size) { return std::clamp(at, 0, size - 1); };
    const auto left = static_cast<int>(std::floor(x)), low = static_cast<int>(std::floor(y));
    const float right_share = x - static_cast<float>(left), high_share = y - static_cast<float>(low);
    const int x0 = clamp(left, image.width), x1 = clamp(left + 1, image.width);
    const int y0 = clamp(low, image.height), y1 = clamp(low + 1, image.height);
    const auto mix = [&](uint8_t Pixel::*part) {
        const auto row = [&](int at) {
            return static_cast<float>(image.At(x0, at).*part) * (1 - right_share) +
                   static_cast<float>(image.At(x1, at).*part) * right_share;
        };
        return static_cast<uint8_t>(std::lround(row(y0) * (1 - high_share) + row(y1) * high_share));
    };
    return {mix(&Pixel::r), mix(&Pixel::g), mix(&Pixel::b), mix(&Pixel::a)};
}

}  // namespace

Image Resized(const Image& image, int width, int height) {
    // First by whole numbers, so that no pixel is left out.
    const int times = std::min(image.width / width, image.height / height);
    if (times > 1) return Resized(Shrunk(image, times), width, height);
    Image resized(width, height);
    const float across = static_cast<float>(image.width) / static_cast<float>(width);
    const float up = static_cast<float>(image.height) / static_cast<float>(height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            resized.At(x, y) = SampleAt(image, (static_cast<float>(x) + 0.5f) * across - 0.5f,
                                        (static_cast<float>(y) + 0.5f) * up - 0.5f);
        }
    }
    return resized;
}

std::optional<Image> DecodePhoto(ByteView file, int most_side) {
    std::optional<Image> image = DecodeImage(file, most_side);
    if (!image) return {};
    const float side = static_cast<float>(std::max(image->width, image->height));
    if (side <= static_cast<float>(most_side)) return image;
    const auto scaled = [&](int length) {
        return std::max(1,
                        static_cast<int>(static_cast<float>(length) * static_cast<float>(most_side) / side));
    };
    return Resized(*image, scaled(image->width), scaled(image->height));
}

}  // namespace engine
