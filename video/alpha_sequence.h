#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "engine/core/bytes.h"
#include "engine/render/film_frame.h"
#include "video/avpk_loader.h"

namespace game {

// How opaque each pixel of a picture is. The highest row first.
struct AlphaMask {
    int width = 0, height = 0;
    std::vector<uint8_t> pixels;
};

// A block of 4 x 4 pixels, as most masks are kept: its two ends, and for each pixel 3 bits that say where
// between them it lies.
void DecodeBlock(const uint8_t* block, uint8_t (&pixels)[16]);

// Makes the picture transparent where the mask says so. A mask of another size is stretched.
void PutMaskIn(engine::FilmFrame& frame, const AlphaMask& mask);

// The masks of a film: a file ".alpha", or a part of a packed one. Each builds on the one before it, in
// groups that begin anew.
class AlphaSequence {
  public:
    // Throws when it can't be read.
    AlphaSequence(SharedBytes data, int64_t offset, int64_t size);

    struct Header {
        int width = 0, height = 0;
        int frameCount = 0;
        float frameRate = 0;
        int gopSize = 0;
        int codecType = -1;
        int codecFlags = 0;
        int bc4BlockWidth = 0, bc4BlockHeight = 0;
        int64_t sdfWidth = 0, sdfHeight = 0;
        int64_t frameTableOffset = 0;
    };
    const Header& GetHeader() const { return header_; }

    // What can't be read is told in the log, and leaves the mask as it was.
    void DecodeFrame(int frameIndex);
    const AlphaMask& Newest() const { return mask_; }

  private:
    void ReadHeader();
    void CheckHeader() const;
    void DecodeBC4DeltaV1(engine::ByteView payload, bool is_key);
    void DecodeBC4SkipFrame(engine::ByteView payload, int frameIndex);
    void DecodeSdfDelta(engine::ByteView payload, bool is_key);
    void DecodeRleXor(engine::ByteView payload, bool is_key, int frameIndex);
    void PutBlock(int block, const uint8_t (&pixels)[16]);
    void FillBlock(int block, uint8_t value);

    SharedBytes data_;  // holds what `bytes_` shows
    engine::ByteView bytes_;
    Header header_;
    AlphaMask mask_;
    engine::Bytes staging_;     // what keeps its old end when a payload is too short
    engine::Bytes inside_;      // codec 2: 0 or 1 for each pixel, without soft edges
    std::vector<float> field_;  // codec 1
};

}  // namespace game
