#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/render/image.h"

namespace engine {

// A short text as a square picture that cameras can read.
struct QrCode {
    // So many pixels a side, with a white edge.
    static Image GeneQRCode(std::string_view text, int side);
    // Nothing when the picture has none. Takes its time with large pictures; any thread.
    static std::optional<std::string> Read(const Image& picture);
};

}  // namespace engine
