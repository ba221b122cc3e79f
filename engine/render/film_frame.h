#pragma once

#include <cstdint>
#include <memory>
#include <vector>

namespace engine {

class Texture;

// A picture of a film, as drivers want it: blue first, colours multiplied by opacity, the lowest row first.
struct FilmFrame {
    int width = 0;
    int height = 0;
    int64_t stamp = 0;  // since the beginning of the film, in 100 ns
    std::vector<uint32_t> pixels;
};

// From now on the texture is this picture, whatever its size. It goes to the driver from where it lies, when
// it's next drawn, and only the driver has it then.
void ShowFrame(Texture& texture, std::shared_ptr<const FilmFrame> frame);

}  // namespace engine
