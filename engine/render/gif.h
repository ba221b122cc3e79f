#pragma once

#include <optional>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/render/image.h"

namespace engine {

// A picture that moves.
struct Film {
    struct Frame {
        Image image;  // whole
        float seconds = 0;
    };
    std::vector<Frame> frames;

    float Length() const;
    // What is seen so long after the beginning; it starts again and again. Needs a frame.
    const Frame& At(double seconds) const;
};

// From the bytes of a GIF file. What is broken gives nothing, or the frames before it; what is too large for
// a picture of the interface gives nothing. Any thread.
std::optional<Film> DecodeGif(ByteView file);

}  // namespace engine
