#pragma once

#include <functional>

#include "engine/core/bytes.h"
#include "engine/render/image.h"
#include "video/alpha_sequence.h"

namespace game {

// How the masks of a film are kept: as AlphaSequence reads them.
struct MaskPlan {
    enum class Codec {
        Blocks,     // whole pictures, and what changes in them
        NewBlocks,  // only blocks that aren't what they were: the smallest
        Distances,  // from the outline, a quarter as large
        Runs,       // of pixels that are inside, hard at the edge
        RunsAndEdges,
    };
    Codec codec = Codec::NewBlocks;
    bool has_short_header = false;  // that of older films, which have whole blocks
    int width = 0, height = 0;
    float rate = 30;
    int count = 0;
    int group = 30;  // each begins anew
    std::function<AlphaMask(int index)> draw;
};
// How opaque the pixels of a picture are.
AlphaMask MaskOf(const engine::Image& picture);

engine::Bytes WriteMasks(const MaskPlan& plan);

// Both in one file, as AvpkLoader reads it. There may be no masks.
engine::Bytes PackFilm(engine::ByteView film, engine::ByteView masks);

}  // namespace game
