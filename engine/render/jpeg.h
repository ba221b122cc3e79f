#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/render/photo.h"

namespace engine {

// Small files can claim any size, so this is asked before memory is.
inline constexpr uint64_t most_pixels = uint64_t{1} << 24;  // 4096 × 4096
inline constexpr uint64_t most_of_photo = 120'000'000;      // of one that is made smaller while it's read
constexpr bool SizeIsSane(uint64_t width, uint64_t height, uint64_t most = most_pixels) {
    return width > 0 && height > 0 && width <= most && height <= most / width;
}
std::optional<Image> RefusePicture(std::string_view reason);

// For DecodeImage and DecodePhoto. With a largest side, the picture is made smaller while it's read, by 2, 4
// or 8, as long as it's larger than that, and comes upright as its camera was held. Nothing for a broken one.
std::optional<Image> DecodeJpeg(ByteView file, int most_side = 0);
std::optional<PictureSize> SizeOfJpeg(ByteView file);

}  // namespace engine
