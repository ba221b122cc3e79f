#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

namespace engine {

// Fills the path of an SVG file (the text of its `d`), whose square has sides of `side` units, in a square of
// `size` pixels. A byte of coverage for each pixel, the lowest row first; nothing when the path is broken.
std::vector<uint8_t> FillPath(std::string_view path, float side, int size);

}  // namespace engine
